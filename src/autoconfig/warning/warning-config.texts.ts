/*
 * Holds the wording of the warning page as pairs, Chinese first and English second. One table is
 * keyed by name and serves labels and choices; the others are keyed by stored code, so that a
 * rule's own fields look up their words.
 */
import { TextSection } from '@core/i18n/language';

/**
 * The literal keys are kept, which lets the page's codes() accept only names that exist here.
 */
export const auto_warning = {
  title: ['警报', 'Alarm'],
  from: ['在', 'from'],
  to: ['至', 'to'],
  timeRange: ['时间范围内', 'in the time'],
  will: ['将发出', 'Will'],
  selectAlarm: ['选择警告类型', 'Select Alarm type'],
  fillTime: ['填写警告时间', 'Fill in the warning time'],
  temperature: ['温度', 'Temperature'],
  wet: ['湿度', 'Wet'],
  light: ['光照', 'Light'],
  startTime: ['开始时间:', 'Start time:'],
  endTime: ['结束时间:', 'End Time:'],
  alarmLevel: ['设置警告级别', 'Set Alarm level'],
  remind: ['提醒', 'Remind'],
  alarm: ['警告', 'Alarm'],
  error: ['错误', 'Error'],
  AlarmCondition: ['设置警告条件', 'Set Alarm conditions'],
  selectProject: ['请选择大于/小于', 'Please select More than/less than'],
  big: ['大于', 'More than'],
  small: ['小于', 'Less than'],
  addAlarm: ['添加警告', 'Add alarm'],
  changeAlarm: ['修改警告', 'Change alarm'],
  deleteAlarm: ['删除警告', 'Delete alarm'],
  type: ['类型', 'Type'],
  begin: ['开始', 'Begin'],
  stop: ['截止', 'Stop'],
} as const satisfies TextSection;

/** Words inside the sentence that a rule makes, by stored code. */
export const type_words: TextSection = {
  0: ['温度', 'temperature'],
  1: ['湿度', 'wet'],
  2: ['光照', 'light'],
};
/**
 * Must agree with the page's level choices, where the position is the code: 'remind' comes first
 * and is 0.
 */
export const level_words: TextSection = {
  0: ['提醒', 'remind'],
  1: ['警告', 'alarm'],
  2: ['错误', 'error'],
};
export const symbol_words: TextSection = {
  0: ['大于', 'more than'],
  1: ['小于', 'less than'],
};
