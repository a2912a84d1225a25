/*
 * Holds the texts of the constraint page as pairs, Chinese first and English second, and derives
 * the list of wind directions from their keys. The order of the keys is therefore data: the
 * position of a direction among the WD_ keys is the number under which it is stored. Weather
 * conditions and limits refer to their captions by key as well.
 */
import { TextSection } from '@core/i18n/language';

/**
 * The WD_ keys must keep their order, and no other key may start with WD_. A new one ahead of
 * WD_NORTHEAST would move northeast from 1 to 2, which changes the meaning of entries already
 * stored and of the number that the weather interlock compares. Using satisfies checks the shape
 * without widening the keys, which other types take with keyof.
 */
export const restrain_config = {
  title: ['约束', 'constraint'],
  weather_restrain: ['气象约束', 'Weather constraints'],
  deivce_restrain: ['设备约束', 'Equipment constraints'],
  constraint_condition: ['约束条件', 'constraint condition'],
  max: ['最大值', 'maximum value'],
  min: ['回撤值', 'Retracement value'],
  restrain_state: ['请选择约束', 'Select a constraint'],
  snow_rain_restrain: ['雨雪约束', 'Rain and snow constraints'],
  wind_speed_restrain: ['风速约束', 'Wind speed constraint'],
  rainfall_restrain: ['雨量约束', 'Rainfall constraint'],
  wind_direction_and_speed_restrain: ['风向及风速约束', 'Wind direction and speed constraint'],
  wind_speed_max: ['最大风速', 'maximum wind speed'],
  retrun_wind_speed: ['回撤风速', 'Retracement wind speed'],
  rainfall_max: ['当雨量>', 'When rainfall>'],
  wind_direction_and_speed_max: ['当风速>', 'When wind speed>'],
  wind_direction: ['风向', 'Wind direction'],
  WD_NORTHEAST_BY_NORTH: ['东北偏北', 'North-northeast'],
  WD_NORTHEAST: ['东北', 'Northeast'],
  WD_NORTHEAST_BY_EAST: ['东北偏东', 'East-northeast'],
  WD_EAST: ['东', 'East'],
  WD_SOUTHEAST_BY_EAST: ['东南偏东', 'East-southeast'],
  WD_SOUTHEAST: ['东南', 'Southeast'],
  WD_SOUTHEAST_BY_SOUTH: ['东南偏南', 'South-southeast'],
  WD_SOUTH: ['南', 'South'],
  WD_SOUTHWEST_BY_SOUTH: ['西南偏南', 'South-southwest'],
  WD_SOUTHWEST: ['西南', 'Southwest'],
  WD_SOUTHWEST_BY_WEST: ['西南偏西', 'West-southwest'],
  WD_WEST: ['西', 'West'],
  WD_NORTHWEST_BY_WEST: ['西北偏西', 'West-northwest'],
  WD_NORTHWEST: ['西北', 'Northwest'],
  WD_NORTHWEST_BY_NORTH: ['西北偏北', 'North-northwest'],
  WD_NORTH: ['北', 'North'],
  device_control: [
    '设备控制(关闭以下设备或到达指定位置)：',
    'device control(Close the following devices or reach the specified location)：',
  ],
  restrain_condition: [
    '约束条件(开启以下设备或到达指定位置)：',
    'constraint condition(Open the following devices or reach the specified location)：',
  ],
  percent: ['位置', 'place'],
  restrain_name: ['约束名称', 'restrain name'],
  pls_restrain_name: ['请输入约束名称', 'Please enter a constraint name'],
  add_restrain: ['新增约束', 'Additional constraints'],
  modify_restrain: ['修改约束', 'Modify Constraints'],
  del_restrain: ['删除约束', 'deletion constraint'],
} as const satisfies TextSection;

/** In the order of their stored numbers: clockwise, and north comes last. */
export const WIND_DIRECTIONS = (
  Object.keys(restrain_config) as (keyof typeof restrain_config)[]
).filter((key) => key.startsWith('WD_'));
