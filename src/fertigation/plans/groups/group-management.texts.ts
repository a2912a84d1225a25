import { TextSection } from '@core/i18n/language';
import { SensorKind } from './garden-groups';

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
} as const satisfies TextSection;

/** The same in both languages. */
export const SENSOR_TEXTS: Readonly<Record<SensorKind, string>> = {
  temp: '温度',
  humi: '湿度',
  lux: '光强',
  co2: 'CO2',
  gndtemp: '土壤温度',
  gndhumi: '土壤湿度',
  gndec: '土壤EC',
  gndsalt: '土壤盐度',
};
