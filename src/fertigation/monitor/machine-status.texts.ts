/*
 * Holds the words for a machine's mode and faults, each as a pair of Chinese and English. They are
 * pieces to be put together: modes follow the word for the machine, and fault texts follow WARNING
 * one after another, so spaces and separators belong to the texts themselves.
 */
import { Text } from '@core/i18n/language';

export const WARNING: Text = ['警告:', 'Warning: '];
/**
 * Goes before a number that has no text: mode 9 reads "未知9" in Chinese.
 */
export const UNKNOWN: Text = ['未知', 'Unknown '];

/** Behind the word for the machine, too; "%" stands for the time. */
export const SILENT: Text = ['自%起无应答', ' silent since %'];

/**
 * Shared by modes 1, 3, 4 and 5, and declared first because MODES uses it at once. The English
 * text starts with a space, the Chinese needs none.
 */
const RUNNING: Text = ['正在运行', ' running'];

/** Shown behind the word for the machine. */
export const MODES: Readonly<Record<string, Text>> = {
  0: ['静止', ' idle'],
  1: RUNNING,
  2: ['正在排水', ' draining'],
  3: RUNNING,
  4: RUNNING,
  5: RUNNING,
  6: ['正在停止', ' stopping'],
  7: ['运行错误', ' failed'],
  8: ['正在调试', ' under test'],
};

/** By the slot in which a part reports that it does not answer. */
export const SENSOR_FAULTS: Readonly<Record<number, Text>> = {
  10: ['EC传感器离线;', 'EC sensor offline; '],
  11: ['液位传感器离线;', 'level sensor offline; '],
  12: ['驱动板离线;', 'driver board offline; '],
  14: ['pH传感器离线', 'pH sensor offline'],
};

/**
 * By the code that a slot reports, unlike SENSOR_FAULTS, which goes by the slot: code 10 here is
 * missing pH data, slot 10 there the EC sensor. There is no entry for 0, the value of a slot
 * without a fault. Codes between 27 and 99 have no text and are told as unknown with their number.
 */
export const FAULTS: Readonly<Record<number, Text>> = {
  1: ['无法读取到驱动板数据;', 'no data from the driver board; '],
  2: ['无法读取到EC数据;', 'no EC data; '],
  3: ['无法读取到液位数据;', 'no level data; '],
  4: ['排水失败;', 'draining failed; '],
  5: ['注水失败;', 'filling failed; '],
  6: ['母液比例非法;', 'invalid shares of the stock solutions; '],
  7: ['EC配比失败;', 'EC mixing failed; '],
  8: ['设备存在故障;', 'machine faulty; '],
  9: ['EC超出范围;', 'EC out of range; '],
  10: ['无法读取到pH数据;', 'no pH data; '],
  11: ['pH配比失败;', 'pH mixing failed; '],
  12: ['pH超出范围;', 'pH out of range; '],
  13: ['pH调节失败;', 'pH adjustment failed; '],
  14: ['EC校验失败，2个EC相差太大;', 'EC check failed, the two readings differ too much; '],
  15: ['pH校验失败，2个pH相差太大;', 'pH check failed, the two readings differ too much; '],
  16: ['EC调节超时;', 'EC adjustment took too long; '],
  17: ['pH调节超时;', 'pH adjustment took too long; '],
  18: ['清空配肥桶超时;', 'emptying the mixing barrel took too long; '],
  19: ['注水超时;', 'filling took too long; '],
  20: ['母液A超时;', 'stock solution A took too long; '],
  21: ['母液B超时;', 'stock solution B took too long; '],
  22: ['母液C超时;', 'stock solution C took too long; '],
  23: ['酸碱超时;', 'acid or alkali took too long; '],
  24: ['母液D超时;', 'stock solution D took too long; '],
  25: ['母液E超时;', 'stock solution E took too long; '],
  26: ['母液F超时;', 'stock solution F took too long; '],
  27: ['注水错误;', 'filling went wrong; '],
  99: ['系统故障;', 'system fault; '],
};
