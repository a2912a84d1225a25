import { TextSection } from '../i18n/language';

/** What pages say while a device is read or told something. */
export const deviceWork = {
  reading: ['正在读取设备状态…', 'Reading the device…'],
  changing: ['刚才的修改还在提交，请稍候…', 'Your last change is still on its way…'],
  notRead: ['未能读取设备状态', 'The device could not be read'],
  noNames: [
    '未能读取名称，没有名称的设备不能操作',
    'The names could not be read. What has no name stays locked',
  ],
  unnamed: [
    '控制器的输出还没有名称，命名后才能操作',
    'The outputs of this controller have no names yet. Until they have, they stay locked',
  ],
  whereToName: [
    '请在温室页面的菜单中打开“设备改名”',
    'Name them in the menu of the greenhouse, under “Rename devices”',
  ],
  again: ['重新读取', 'Read again'],
  underWay: ['指令执行中…', 'Command under way…'],
  on: ['开', 'on'],
  off: ['关', 'off'],
} as const satisfies TextSection;
