/*
 * Holds the wording of manual control as pairs, Chinese first and English second, from which
 * textsOf makes the texts for the page. Some pairs have the same text twice, so it does not change
 * with the language.
 */
import { TextSection } from '@core/i18n/language';

/**
 * `satisfies` checks the shape of the pairs without widening the type, so the exact keys stay
 * known to the compiler.
 */
export const manualCommand = {
  title: ['手动控制', 'manual_command'],
  temp: ['温度', 'temperature'],
  wet: ['湿度', 'humidity'],
  light: ['光照', 'illumination'],
  start: ['开始', 'start'],
  stop: ['停止', 'stop'],
  info1: ['故障', 'fault'],
  info2: ['游客没有权限操作', '游客没有权限操作'],
  /** What the names of relays hold that belong to the watering programme. */
  info3: ['浇水', '浇水'],
  whileStopped: [
    '选好下面的开关，按“开始”后由手动控制接管。',
    'Choose the switches below; start puts them under manual control.',
  ],
  whileRunning: [
    '手动控制中，点按开关立即执行；停止后恢复自动控制。',
    'Manual control: a switch acts at once. Stop gives the zone back to automatic control.',
  ],
  noZone: ['设备没有这个分区', 'The controller does not know this zone'],
  ended: ['手动控制已在别处停止', 'Manual control was stopped elsewhere'],
  started: ['手动控制已在别处开始', 'Manual control was started elsewhere'],
  startedElsewhere: [
    '手动控制已在别处开始，您选择的开关没有执行',
    'Manual control was started elsewhere: your switches were not set',
  ],
  notRepeated: ['手动控制指令未能重复：', 'The command could not be repeated: '],
  failed: ['手动控制指令失败：', 'The command failed: '],
} as const satisfies TextSection;
