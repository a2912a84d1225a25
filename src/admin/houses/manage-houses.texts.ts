/*
 * Holds the wording for listing and editing sites, each text as a pair with Chinese first and
 * English second. Code passes a whole table to `textsOf` and reads the texts by key from the
 * result, so keys must stay in step with their users. `siteTypes` differs from the other table in
 * that its keys are data: they are the values found in a stored site's type field.
 */
import { TextSection } from '@core/i18n/language';

/**
 * The order within a pair matters: the specs compare faults with the Chinese text, which stands
 * first. `entryFault` returns the texts from `noSeries` to `separators`, and `noSeries` also
 * answers a series that is not a number. `changedElsewhere` is a heading: the upload puts one line
 * below it for each disputed site. `satisfies` checks the table's shape while `as const` keeps the
 * exact keys, so a misspelt key fails to compile.
 */
export const manageHouses = {
  title: ['配置系统', 'Site configuration'],
  list: ['设备清单--选择编辑细节', 'Devices: choose one to edit'],
  row: [':序列号', ': series '],
  up: ['向上', 'Up'],
  down: ['向下', 'Down'],
  details: ['设备细节', 'Device details'],
  delete: ['删除', 'Delete'],
  save: ['保存', 'Save'],
  submit: ['提交', 'Submit'],

  series: ['序列号:', 'Series:'],
  find: ['查找', 'Find'],
  enterprise: ['关联企业', 'Enterprise'],
  version: [',版本', ', version '],
  name: ['站点名称:', 'Site name:'],
  address: ['本地地址:', 'Local address:'],
  user: ['用户名称:', 'User name:'],
  password: ['用户密码:', 'User password:'],
  type: ['控制类型', 'Control type'],
  machine: ['配套施肥机', 'Fertigation machine'],
  none: ['无', 'None'],
  choose: ['请选择...', 'Please choose…'],

  noSeries: ['请输入温室设备序列号', "Enter the device's series"],
  noName: ['请给温室设备命名', 'Give the device a name'],
  noAddress: ['请输入设备本地地址', "Enter the device's local address"],
  noUser: ['请输入温室用户', "Enter the device's user"],
  noPassword: ['请输入温室密码', "Enter the device's password"],
  noType: ['请选择控制类型', 'Choose the control type'],
  separators: ['不能包含 # |', 'The characters # and | cannot be used'],

  place: ['新序号:', 'New position: '],
  saved: ['已保存到本地缓存', 'Saved in this browser'],
  onlyHere: ['未登录云端，仅本页有效', 'Not signed in to the cloud: kept on this page only'],
  signedIn: ['签到测试成功', 'The sign-in test succeeded'],
  notSignedIn: [
    '签到失败（不影响本地保存）:',
    'The sign-in test failed (the site is saved all the same):',
  ],
  refused: ['签到失败,code=', 'Refused, code='],
  nothingKept: [
    '本地缓存为空，请先保存一次',
    'This browser keeps no site list yet: save a site first',
  ],
  otherUser: [
    '登录用户已更换，请重新打开本页',
    'Another user has signed in: please open this page again',
  ],
  changedElsewhere: [
    '云端的设备清单在您编辑期间已被修改',
    "The cloud's site list was changed while you were editing",
  ],
  unsent: [
    '设备清单的修改尚未提交，下次登录后会丢失。请回到本页点“提交”',
    'Your changes of the site list are not submitted, and the next sign-in drops them: come back and tap “Submit”',
  ],
  submitted: ['后台已修改', 'The cloud has the new list'],
  notSubmitted: ['后台修改失败', 'The cloud could not be changed'],
  cut: ['后台接收到的数据不全', 'The cloud received incomplete data'],
} as const satisfies TextSection;

/** Names of the site types, by the type that a site is stored with */
export const siteTypes = {
  '0': ['温室(标准)', 'Greenhouse (standard)'],
  '1': ['IOT/水肥(标准)', 'IoT/fertigation (standard)'],
  '2': ['气象站', 'Weather station'],
  '3': ['温室(自定义)', 'Greenhouse (custom)'],
  '4': ['IOT/水肥(自定义)', 'IoT/fertigation (custom)'],
} as const satisfies TextSection;
