/*
 * Holds the labels of the weather light page as pairs, Chinese first and English second. The page
 * passes them through `textsOf` and reads one text per key, so both places of a pair must be
 * filled in this order.
 */
import { TextSection } from '@core/i18n/language';

/**
 * `satisfies` checks the shape without widening it, so a misspelt key is still caught where a
 * label is used.
 */
export const light_byout_config = {
  title: ['光照控制--使用气象站', 'lighting control--using weather stations'],
  over_min_seconds_info: ['当光照过小，开关延时', 'switch delay when light is too small'],
  second: ['秒', 'second'],
  over_max_seconds_info: ['当光照过大，开关延时', 'switch delay when light is too large'],
  start_time: ['开始时间:', 'start time:'],
  end_time: ['结束时间:', 'end time:'],
  light_value_info: ['大气光照', 'atmospheric illumination'],
  lux: ['lux', 'lux'],
  net_select_info: ['请选择', 'please select'],
  position: ['位置', 'position'],
  add: ['添加', 'Save'],
  delete: ['删除', 'Delete'],
  submit: ['提交', 'submit'],
  added_title: ['分段控制幕布', '2. Added list'],
  percent: ['百分比', 'percent'],
  curtain: ['幕布', 'curtain'],
  public: ['公共输入部分', 'Public input part'],
  segment: ['分段控制', 'Segmented control'],
} as const satisfies TextSection;
