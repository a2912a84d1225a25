/*
 * Holds the texts of the machine page, its menu and the irrigation groups, Chinese first and
 * English second in each pair. A class hands a section to textsOf and reads single texts by key,
 * as in uis.cacheCleared. With as const and satisfies the pairs are checked against TextSection
 * while the exact keys stay known to the compiler.
 */
import { TextSection } from '@core/i18n/language';

/**
 * loadFailed ends in a colon and communicationError in a line break, so that a detail can follow
 * directly. noSeries, cacheNotCleared and cacheCleared are the three outcomes of deleting the
 * copies; only the last is followed by a reload.
 */
export const fertilizer = {
  loading: ['界面加载中...', 'Loading screens...'],
  refresh: ['刷新', 'Refresh'],
  menu: ['功能菜单', 'Menu'],
  loadFailed: ['查询命名或界面配置出错:', 'Names or screens could not be read: '],
  drawingError: ['界面绘制失败，请重新进入', 'Screens could not be drawn, please open them again'],
  communicationError: ['通讯错误:\n', 'Communication error:\n'],
  noSeries: [
    '缺少设备序列号，无法清除缓存',
    'The machine has no series number, its copies cannot be deleted',
  ],
  cacheCleared: ['缓存已清除，正在重新加载', 'Copies deleted, loading again'],
  cacheNotCleared: ['清除缓存失败', 'Copies could not be deleted'],
} as const satisfies TextSection;

/**
 * The spelling of the keys is not uniform, closemenu and manual_operation beside clearCache, so a
 * lookup has to copy it exactly.
 */
export const fertilizerMenu = {
  machineMenu: ['设备菜单', 'Machine menu'],
  systemMenu: ['系统菜单', 'System menu'],
  refresh: ['刷新', 'Refresh'],
  closemenu: ['关闭菜单', 'close menu'],
  manual_operation: ['手动', 'manual operation'],
  grouping: ['分组', 'grouping'],
  curve: ['曲线', 'curve'],
  history: ['历史', 'history'],
  system: ['系统', 'System'],
  clearCache: ['清除缓存', 'Delete copies'],
} as const satisfies TextSection;

/**
 * Garden shows loading, auto and manual as the machine's mode. Its toasts are groupsFailed when
 * the list cannot be read and statusFailed when the opened group gives no first answer.
 */
export const irrigationGroups = {
  loading: ['加载中', 'loading'],
  auto: ['自动', 'automatic'],
  manual: ['手动', 'manual'],
  groupsFailed: ['查询施肥机异常', 'The irrigation groups could not be read'],
  statusFailed: ['查询名称配置异常', 'The machine could not be asked'],
  close: ['关闭', 'Close'],
  status: ['状态', 'status'],
  configuration: ['策略', 'configuration'],
  valves: ['阀门', 'Valves'],
  open: ['开', 'open'],
  closed: ['关', 'closed'],
  radi_intensity: ['辐射', 'radiation'],
  radiation: ['总辐射', 'total radiation'],
  last_end_radiation: ['上次辐射', 'last end radiation'],
  soil_humi: ['基质湿度', 'soil humi'],
  last_soil_humi: ['上次湿度', 'last soil humi'],
  cur_irri_time: ['本次灌溉', 'current irrigate time'],
  last_irri_time: ['上次开始', 'last irrigate time'],
  last_irri_end_time: ['上次完成', 'last irrigate end time'],
  skip_this_time: ['跳过本次', 'skip this time'],
  change_last_time: ['更改上次时间', 'change last time'],
  date: ['日期', 'Date'],
  time: ['时间', 'Time'],
  OK: ['确定', 'OK'],
  done: ['操作成功', 'Done'],
  failed: ['操作失败', 'Failed'],
  nothingToSkip: [
    '当前任务状态不能发出取消命令',
    'The group neither runs nor waits for its turn: there is nothing to skip',
  ],
  skipped: ['命令注册成功', 'The machine has taken the command'],
  timeChanged: ['成功提交并生效', 'The new time is in force'],
  timeRefused: ['日期格式错误', 'The machine does not accept this time'],
  visitor: ['游客没有权限操作', 'Visitors may not operate devices'],
} as const satisfies TextSection;

/** By the machine's number for how a group stands. */
export const groupStates = {
  0: ['等待', 'waiting'],
  1: ['排队', 'queued'],
  2: ['运行', 'running'],
  3: ['完成', 'done'],
  4: ['故障', 'faulty'],
} as const satisfies TextSection;
