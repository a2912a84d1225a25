/*
 * Display texts under fixed keys, each a pair with the Chinese wording first. `as const` keeps the
 * keys and strings as literal types, while `satisfies` checks the shape against `TextSection`
 * without widening them. Position alone marks the language.
 */
import { TextSection } from '@core/i18n/language';

export const setNet = {
  status: ['设备状态', 'statsus'],
  timeAll: ['总时长', 'totalTime'],
  forwardTime: ['前进时间', 'forwardTime'],
  backoffTime: ['后退时间', 'backoffTime'],
  percent: ['百分比', 'percent'],
  info1: ['当前是按时间控制', ' time variable control'],
  forwardAllTime: ['前进总时间', '前进总时间'],
  second: ['秒', 's'],
  backoffAllTime: ['后退总时间', '后退总时间'],
  setting: ['设置', 'setting'],
  start: ['当前为起点', 'start'],
  end: ['当前为终点', 'end'],
  normal: ['正常', 'normal'],
  fault: ['故障', 'fault'],
  info2: ['靠边停止', '靠边停止'],
  coustom: ['游客无此权限', '游客无此权限'],
  notNull: ['输入不能为空', 'input notNull'],
  noNumber: ['请输入有效的秒数', 'Enter a valid number of seconds'],
  success: ['更新成功', 'success'],
  fail: ['更新失败', 'fail'],
} as const satisfies TextSection;
