/*
 * Pairs the Chinese and English wording of each label; the page and the Daikin form both look them
 * up by key through `textsOf`.
 */
import { TextSection } from '@core/i18n/language';

export const air_condition_config = {
  title: ['空调配置', 'Air Conditioning Configuration'],
  air_conditioning_address: ['空调地址', 'Air conditioning address'],
  serial_number: ['控制序号', 'control number'],
  ac_temperature: ['温度', 'temperature'],
  ac_wind: ['风速', 'wind speed'],
  invalid: ['必须是有效数值', 'must be a number'],
  btn_start: ['启动', 'start'],
  btn_stop: ['停止', 'stop'],
} as const satisfies TextSection;
