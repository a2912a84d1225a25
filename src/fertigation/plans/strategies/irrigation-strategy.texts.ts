/*
 * Holds the wording of the strategy editor in two sections, each entry a pair with Chinese first
 * and English second. The first section has labels, questions and notices; the second has the
 * faults of a time slot, which slotFault() picks and SlotEditing shows. Code looks texts up by
 * key, as RunDaysComponent does for the weekday names. The closing "as const satisfies
 * TextSection" checks the shape of each section but keeps its exact keys, so a misspelt key fails
 * to compile.
 */
import { TextSection } from '@core/i18n/language';

/**
 * Placeholders have to stand in both languages, since replacing one that is absent changes nothing
 * and the value goes unmentioned. A "%" is not always a placeholder, though: in penirrigation it
 * is the unit, just as "℃" is in Cirrigation. Some entries are pieces of a sentence: everyother
 * and trigger stand around the typed number, giving "every other 3 days, trigger", and needsSlots
 * starts with a comma to continue another text. Others quote a label and must change with it:
 * deleted quotes takeeffect, and noRecipe quotes waterevery.
 */
export const irrigationStrategy = {
  title: ['编辑灌溉策略', 'Edit Irrigation Strategy'],
  serial: ['序号', 'serial'],
  strategyName: ['策略名称', 'Strategy name'],
  strategy: ['选择', 'Choose...'],
  select: ['选择', 'select'],
  cancel: ['取消', 'cancel'],
  deleteStrategy: ['删除', 'Delete'],

  Monday: ['周一', 'Monday'],
  Tuesday: ['周二', 'Tuesday'],
  Wednesday: ['周三', 'Wednesday'],
  Thursday: ['周四', 'Thursday'],
  Friday: ['周五', 'Friday'],
  Saturday: ['周六', 'Saturday'],
  Sunday: ['周日', 'Sunday'],
  everyday: ['每天', 'everyday'],
  everyother: ['每隔', 'every other'],
  trigger: ['天，触发', 'days, trigger'],

  dailyTime: ['每日频次', 'daily times'],
  add: ['添加', 'add'],
  deleteSlot: ['删除', 'delete'],
  startTimes: ['开始时间：', 'start Time'],
  hour: ['时', 'hour'],
  minute: ['分', 'minute'],
  maxinterval: ['最大间隔', 'maximum interval'],
  minimuminterval: ['最少间隔', 'minimum interval'],
  second: ['秒', 'second'],
  save: ['保存', 'save'],
  saved: ['保存成功', 'saved'],

  irrigation: ['灌溉', 'irrigation'],
  limit: ['限制', 'limit'],

  runOnTime: ['到时间启动', 'Run on time'],
  soilmoisture: ['当土壤湿度', 'When soil moisture'],
  startirrigation: ['%，开始灌溉', '%, start irrigation'],
  sinceRadiation: ['辐射自上次/日出', 'Radiation since last time/sunrise'],
  severalTimes: ['辐射时多次灌溉', 'Several irrigations on radiation'],

  pourintime: ['按时间浇', 'Pour in time'],
  loopexecute: ['循环：执行', 'Loop: execute'],
  secondswait: ['秒,等待', 'seconds, wait'],
  totaltime: ['总时长', 'total time'],

  waterevery: ['每次都浇水', 'Water every time'],
  accuratecontrol: ['精确EC-pH控制', 'Accurate EC-pH control'],
  ratiocontrol: ['定比控制', 'Constant ratio control'],
  targetec: ['目标：EC', 'Target: EC'],
  water: ['水', 'water'],

  light: ['光照从', 'Light from'],
  temperature: ['温度从', 'Temperature from'],
  humidity: ['湿度从', 'Humidity from'],
  radiation: ['辐射从', 'Radiation from'],
  to: ['到', 'to'],
  luxirrigation: ['lux灌溉', 'lux irrigation'],
  Cirrigation: ['℃灌溉', '℃ irrigation'],
  penirrigation: ['%灌溉', '% irrigation'],
  m2: ['W/m^2', 'W/m^2'],
  temperatureControl: [
    '浇水施肥时，启动水温控制',
    'When watering and fertilizing, start water temperature control',
  ],

  rotationgroup: ['以下轮灌分组服从本灌溉策略', 'rotation group'],
  update: ['修改', 'update'],
  selectrotationgroup: ['请选择轮灌组', 'Please select a rotation group'],
  takeeffect: ['生效', 'take effect'],

  visitor: ['游客无此权限', 'Visitors may not change strategies'],
  noStrategy: ['请选择策略', 'Select a strategy'],
  noSlot: ['请选择启动时间', 'Select a start time'],
  noName: ['请输入策略名称', 'Enter the name of the strategy'],
  brokenName: ['名称不能包含 ^ = #', 'A name cannot hold ^ = #'],
  noDays: [
    '请设定启动日期或者几天启动一次',
    'Choose the days on which the strategy starts, or every how many days',
  ],
  deleting: ['请确认要删除', 'Please confirm'],
  isDeletionMeant: ['警告：您确定要删除策略[%]', 'Warning: delete the strategy [%]?'],
  /** The machine learns of it with the next strategy that takes effect. */
  deleted: ['删除完成\n生效后写入设备', 'Deleted here.\nThe machine follows with “take effect”'],
  groupMissing: ['分组确认', 'Groups'],
  isMissingMeant: [
    '当前分组不在当前策略组内部，您是否继续提交?',
    'This strategy does not water the group that the page was opened for. Save it all the same?',
  ],
  failed: ['操作失败', 'Failed'],
  boundElsewhere: [
    '[%group]已经位于策略[%strategy]不能重复添加',
    '[%group] already follows the strategy [%strategy]',
  ],
  inForce: ['成功提交并生效', 'The strategy is in force'],
  needsSlots: ['，但是您至少需要配置1个时间段', ', but it waters nothing without a time slot'],
} as const satisfies TextSection;

/** What is wrong with a time slot; "%" stands for the text as typed. */
export const slotFaults = {
  noNumber: ['请输入有效的数字', 'Enter a valid number'],
  hour: ['请输入正确的开始时间(小时)', 'Enter the hour of the start time, 0 to 23'],
  flow: ['请输入正确的浇水量(%)', 'Enter a valid amount of water (%)'],
  soil: ['请输入正确的土壤百分比(%)', 'Enter a valid soil moisture (%)'],
  radiation: ['请输入正确的辐射量(%)', 'Enter a valid amount of radiation (%)'],
  noFlow: ['请输入正确的灌溉量', 'Enter the amount of water'],
  noRecipe: [
    '请输入目标EC和pH，或选择“每次都浇水”',
    'Enter the EC and pH aimed at, or choose “water every time”',
  ],
  noShares: ['请输入定比控制的比例', 'Enter the shares of the constant ratio'],
  run: ['请输入正确的执行时间(秒)', 'Enter the seconds of each run'],
  wait: ['请输入正确的等待时间(秒)', 'Enter the seconds to wait after each run'],
  total: ['请输入正确的阶段总时间(分钟)', 'Enter the total time in minutes'],
  pastMidnight: [
    '请输入正确的阶段总时间(分钟):\n时间超长了',
    'Enter a shorter total time:\nthe runs would go on past midnight',
  ],
} as const satisfies TextSection;
