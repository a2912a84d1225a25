import { COMPANY } from '@settings';
import { TextSection } from './language';

/** Words that pages of many rooms share. */
export const common = {
  company: [COMPANY.zh, COMPANY.en],
  notice: ['提示', 'Notice'],
  ERROR: ['错误', 'Error'],
  OK: ['确定', 'OK'],
  cancel: ['取消', 'Cancel'],
  auto: ['自动', 'Auto'],
  muanal: ['手动', 'Manual'],
  half_auto: ['半自动', 'Half-auto'],
  online: ['在线', 'online'],
  offline: ['离线', 'offline'],
  old: ['旧数据', 'old data'],
  temperature: ['温度', 'temperature'],
  humi: ['湿度', 'humility'],
  lux: ['光照', 'light'],
  radi: ['有效辐射', 'radio'],
  radi_sum: ['总辐射', 'G-radio'],
  gnd_temperature: ['土温', 'grand temperature'],
  gnd_humi: ['土湿', 'grand humility'],
  gnd_salt: ['盐度', 'salt'],
  zone: ['区', 'zone'],
  air_temperature: ['气温', 'air temperature'],
  air_humi: ['气湿', 'air humility'],
  air_lux: ['光强', 'sun intensity'],
  windspeed: ['风速', 'wind speed'],
  rain: ['雨雪', 'rain/snow'],
  onrian: ['有', 'yes'],
  norain: ['无', 'no'],
  close: ['关闭', 'close'],
} as const satisfies TextSection;
