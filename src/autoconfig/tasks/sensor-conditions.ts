import { job_config } from './job-config.texts';

type Caption = keyof typeof job_config;

/** A reading that a task can wait for. */
export interface SensorCondition {
  readonly key: string;
  readonly caption: Caption;
  /** Its limits, as the configuration names them. */
  readonly limits: readonly string[];
  /** The configuration holds whole tenths or hundredths. */
  readonly scale: number;
  /** How messages call it. */
  readonly name: string;
  readonly notNumeric: string;
  /** The standard edition's words for a range whose start lies above its end. */
  readonly upsideDown: string;
}

/** In the order of the screen. */
export const SENSOR_CONDITIONS: readonly SensorCondition[] = [
  other('max_temp_diff', 'max_internal_temperature', ['value'], 10, '最大温差条件'),
  range('temp', 'internal_temperature', 10, '温度条件', '温度'),
  range('wet', 'internal_humidity', 10, '湿度条件', '湿度'),
  range('light', 'interior_lighting', 1, '光照条件', '光照'),
  range('co2', 'internal_carbon_dioxide', 1, '二氧化碳条件', '二氧化碳'),
  range('air_temp', 'weather_station_temperature', 10, '气象温度条件', '温度', '气象站'),
  range('air_wet', 'humidity_of_Meteorological_Station', 10, '气象湿度条件', '湿度', '气象站'),
  range('air_light', 'weather_station_illumination', 1, '气象光照条件', '光照', '气象站'),
  range('windspeed', 'wind_speed', 10, '风速条件', '风速'),
  other('rainsnow', 'rain_or_snow', []),
  range('gnd_temp1', 'soil1temperature', 100, '地温1条件', '土壤温度1'),
  range('gnd_wet1', 'soil1humidity', 100, '地湿1条件', '土壤湿度1'),
  range('gnd_temp2', 'soil2temperature', 100, '地温2条件', '土壤温度2'),
  range('gnd_wet2', 'soil2humidity', 100, '地湿2条件', '土壤湿度2'),
  range('gnd_temp3', 'soil3temperature', 100, '地温3条件', '土壤温度3'),
  range('gnd_wet3', 'soil3humidity', 100, '地湿3条件', '土壤湿度3'),
];

/** In the order in which faults are told. */
export const CHECKED_CONDITIONS = [...SENSOR_CONDITIONS].sort((a, b) => lateness(a) - lateness(b));

function lateness({ key }: SensorCondition): number {
  return ['co2', 'max_temp_diff'].indexOf(key);
}

function range(
  key: string,
  caption: Caption,
  scale: number,
  name: string,
  quantity: string,
  place = '',
): SensorCondition {
  const upsideDown = `不允许${place}开始${quantity}大于结束${quantity}`;
  const notNumeric = `${name}的开始值和结束值必须是有效数值`;
  return {
    key,
    caption,
    limits: ['begin_value', 'end_value'],
    scale,
    name,
    notNumeric,
    upsideDown,
  };
}

function other(
  key: string,
  caption: Caption,
  limits: readonly string[],
  scale = 1,
  name = '',
): SensorCondition {
  const notNumeric = `${name}必须填写有效数值`;
  return { key, caption, limits, scale, name, notNumeric, upsideDown: '' };
}
