/*
 * Holds the words of the recipe centre in pairs, Chinese first and English second. One table
 * serves buttons, labels and messages, the other translates the recycler's state numbers. Some
 * entries are only the beginning of a line that the component completes: `info1` is followed by
 * the share of water and `info7` by a code in brackets, so their English texts end in a space.
 */
import { TextSection } from '@core/i18n/language';

export const center = {
  title: ['配方中心', 'Recipe centre'],
  statu: ['状态', 'Status'],
  info1: ['当前目标:净水', 'Current target: pure water '],
  config: ['配置', 'Recipes'],
  skip: ['跳过', 'Skip'],
  stop: ['停止', 'Stop'],
  start: ['启动', 'Start'],
  log: ['日志', 'Journal'],
  heat: ['加温', 'Heating'],
  debug: ['调试', 'Output test'],
  not_do_day: ['本日不配', 'Not today'],
  do_day: ['恢复本日配液', 'Mix again today'],
  last: ['上次', 'Last'],
  purify: ['净水', 'Pure water'],
  back: ['回', 'Return'],
  save: ['储', 'Tank'],
  fail: ['操作失败', 'Failed'],
  ma_success: ['操作成功', 'Done'],
  info2: ['游客无权操控系统', 'Visitors may not operate the system'],
  info3: ['请在停止状态操作', 'Only possible while the system stands still'],
  info4: ['成功注册命令', 'The machine has taken the command'],
  info5: ['操作未能完成', 'The machine has refused the command'],
  info6: ['请先停止系统', 'Please stop the system first'],
  info7: ['返回代码', 'Response code '],
  info8: ['操作完成', 'Done'],
} as const satisfies TextSection;

/**
 * Shared by the states 3 and 7, which therefore look the same on the page.
 */
const mixing = ['配液', 'mixing'] as const;

/** By the machine's number for what its recycler does. */
export const recyclerStates = {
  0: ['等待', 'waiting'],
  1: ['加液', 'filling'],
  2: ['预循环', 'first circulation'],
  3: mixing,
  4: ['调液', 'adjusting'],
  5: ['微调', 'fine adjustment'],
  6: ['成功', 'done'],
  7: mixing,
  8: ['再循环', 'circulating again'],
  9: ['错误', 'error'],
  10: ['调试', 'output test'],
  11: ['停止', 'stopped'],
  12: ['启动中', 'starting'],
  13: ['机器注水', 'filling the machine'],
  14: ['回收回水', 'collecting return water'],
  20: ['纯水调制', 'preparing pure water'],
} as const satisfies TextSection;
