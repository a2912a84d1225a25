import { TextSection } from '@core/i18n/language';

export const recyclerHeating = {
  title: ['加温配置', '加温配置'],
  enale: ['启用', '启用'],
  name: ['名称', '名称'],
  start: ['开始', '开始'],
  end: ['结束', '结束'],
  target: ['目标', '目标'],
  curren: ['当前', '当前'],
  estimate: ['预计', '预计'],
  name2: ['名称：', '名称：'],
  strat_time: ['开始时间', '开始时间'],
  end_time: ['结束时间', '结束时间'],
  target_temp: ['目标温度', '目标温度'],
  add: ['添加', '添加'],
  update: ['修改', '修改'],
  delete: ['删除', '删除'],
  active: ['生效', '生效'],
} as const satisfies TextSection;
