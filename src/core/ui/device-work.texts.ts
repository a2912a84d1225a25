import { TextSection } from '../i18n/language';

/** What pages say while a device is read or told something. */
export const deviceWork = {
  reading: ['正在读取设备状态…', 'Reading the device…'],
  notRead: ['未能读取设备状态', 'The device could not be read'],
  again: ['重新读取', 'Read again'],
  underWay: ['指令执行中…', 'Command under way…'],
  on: ['开', 'on'],
  off: ['关', 'off'],
} as const satisfies TextSection;
