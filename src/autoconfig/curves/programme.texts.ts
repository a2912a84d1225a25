/*
 * Holds the wording for the programme pages, each entry a pair with Chinese first; some entries
 * repeat it in second place. `as const satisfies` checks the shape yet keeps the exact keys for
 * `Texts<typeof programme>`.
 */
import { TextSection } from '@core/i18n/language';

export const programme = {
  plan_config: ['方案设置', '方案设置'],
  start_time: ['开始时间', 'Start time'],
  standard: ['标准温度', '标准温度'],
  min: ['最低温度', '最低温度'],
  max: ['最高温度', '最高温度'],
  stdhumility: ['标准湿度', 'StandHumility'],
  low: ['最低湿度', '最低湿度'],
  high: ['最高湿度', '最高湿度'],
  keepWarm: ['保温', '保温'],
  ventilate: ['通风', '通风'],
  cooling: ['降温', 'cool'],
  plan: ['方案', 'plan'],
  add: ['新增', '新增'],
  delete: ['删除', '删除'],
  save: ['保存', '保存'],
  del_time: ['删除时间', 'Delete temperature'],

  info1: ['按曲线控温', '按曲线控温'],
  temp_config: ['温度目标设置', '温度目标设置'],
  add_time: ['添加时间', 'Add temperature'],
  startTime: ['开始时间', 'Starting time'],
} as const satisfies TextSection;
