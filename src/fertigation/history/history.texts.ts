/*
 * Holds the texts of the history form and its pages, each as Chinese first and English second. `as
 * const satisfies` checks them against TextSection yet keeps the exact keys, so a misspelt key
 * does not compile.
 */
import { TextSection } from '@core/i18n/language';

export const history = {
  title: ['灌溉历史查询', 'Irrigation History Query'],
  return: ['返回', 'return'],
  chart: ['灌溉历史图表', 'Irrigation History Chart'],
  start_date: ['开始日期', 'start date'],
  end_date: ['结束日期', 'end date'],
  query_daily: ['查日表', 'query daily'],
  query_mon: ['查月表', 'query mon'],
  valvename: ['阀门', 'valve name'],
  start: ['时间', 'time'],
  second: ['时长', 'duration'],
  liter: ['升', 'liter'],
  gross: ['总量', 'gross'],
  ec: ['EC', 'EC'],
  ph: ['pH', 'pH'],
  type: ['类别', 'type'],
  mon: ['日期', 'date'],
  asking: ['正在查询…', 'Asking the machine…'],
  none: ['没有查到数据', 'No entries'],
  times: ['次数', 'times'],
} as const satisfies TextSection;
