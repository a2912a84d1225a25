/*
 * Holds the words of the group page and the names of the sensor kinds, Chinese first and English
 * second. Marks such as `%`, `%valve` and `%group` stand for values to be filled in, so both
 * languages of an entry must keep the same marks.
 */
import { Text, TextSection } from '@core/i18n/language';
import { SensorKind } from './garden-groups';

/**
 * `brokenName` excludes characters with a meaning in property files, where ^ separates the entries
 * and = the key from its value.
 */
export const groupManagement = {
  title: ['分组管理', 'group Management'],
  serial: ['序号', 'Serial'],
  name: ['名称', 'Name'],
  device: ['已分配设备', 'Allocated device'],
  names: ['名称：', 'Name:'],
  save: ['保存', 'save'],
  unassignedDevice: ['未分配设备', 'Unassigned device'],
  delete: ['删除', 'delete'],
  groupNamePlace: ['请输入分组名称', 'Please enter a group name'],
  brokenName: ['名称不能包含 ^ = #', 'A name cannot hold ^ = #'],
  namesFailed: ['查询名称配置异常', 'The valve names could not be read'],
  valvesFailed: ['查询开关失败', 'The valves could not be read: '],
  noInterfaces: ['请选择物联网接口无数据！', 'The machine has no IoT interfaces'],
  visitor: ['游客无此权限', 'Visitors may not change groups'],
  isKnown: ['[%]组已存在，是否覆盖更新', 'There is a group [%]. Replace it?'],
  isTaken: ['[%valve]已属于分组[%group]', '[%valve] belongs to group [%group] by now'],
  saved: ['更新成功', 'Saved'],
  failed: ['更新失败', 'The machine was not changed'],
  noneSelected: ['请选择要删除的设备组', 'Select the group to delete'],
  isMeant: ['是否删除第[%]组', 'Delete group [%]?'],
  deleted: ['删除成功', 'Deleted'],
  isBound: [
    '分组[%]已绑定策略，请取消绑定后再删除该分组',
    'Group [%] follows a strategy. Take it out of there before you delete it',
  ],
} as const satisfies TextSection;

/**
 * A kind added to SENSOR_KINDS does not compile until it has its names here. The radiation sensor
 * is not among those kinds and so needs none.
 */
export const sensorTexts = {
  temp: ['温度', 'Temperature'],
  humi: ['湿度', 'Humidity'],
  lux: ['光强', 'Light'],
  co2: ['CO2', 'CO2'],
  gndtemp: ['土壤温度', 'Soil temperature'],
  gndhumi: ['土壤湿度', 'Soil humidity'],
  gndec: ['土壤EC', 'Soil EC'],
  gndsalt: ['土壤盐度', 'Soil salinity'],
} as const satisfies Record<SensorKind, Text>;
