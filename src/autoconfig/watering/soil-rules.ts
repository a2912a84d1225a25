import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';
import { WateringValve } from './watering-valves';

export const SENSORS = ['1', '2', '3'] as const;
export type Sensor = (typeof SENSORS)[number];

/** What to water when the soil at a sensor has the given humidity; numbers as typed. */
export interface SoilRule {
  /** Numbers of the valves to open. */
  readonly valves: readonly number[];
  /** Percent */
  readonly wet: string;
  readonly minutes: string;
}

export const EMPTY_SOIL_RULE: SoilRule = { valves: [], wet: '', minutes: '' };

/** The first rule blocks belong to temperature and light. */
const blockNumber = (sensor: Sensor) => Number(sensor) + 3;

/** Some configurations of the pro edition declare fewer blocks than the sensor needs, and cannot grow. */
export function hasPlaceFor(config: ConfigReader, sensor: Sensor): boolean {
  return config.get('size') === undefined || config.count('rule.') >= blockNumber(sensor);
}

/** The first sensor with a rule. */
export function firstWithRule(config: ConfigReader): Sensor | undefined {
  return SENSORS.find((sensor) => {
    const block = blockNumber(sensor);
    return parseNumber(config.get(`rule.${block}.dev`)) === block;
  });
}

export function readSoilRule(config: ConfigReader, sensor: Sensor): SoilRule {
  const get = (key: string) => config.get(`rule.${blockNumber(sensor)}.${key}`) ?? '';
  const control = get('control');
  if (control === '') return EMPTY_SOIL_RULE;
  const number = (key: string, scale: number) => fromScaled(get(key), scale).replace(/^0$/, '');
  return {
    valves: [...control.slice(0, 10)].flatMap((flag, i) => (flag === '1' ? [i + 1] : [])),
    wet: number('wet', 100),
    minutes: number('duration', 60),
  };
}

/** Only what is a valve is opened, whatever was stored before. */
export function writeSoilRule(
  draft: ConfigDraft,
  sensor: Sensor,
  rule: SoilRule,
  valves: readonly WateringValve[],
): void {
  const block = blockNumber(sensor);
  const control = valves.map((valve) => (isOpened(rule, valve) ? '1' : '0')).join('');
  draft.set(`rule.${block}.dev`, block);
  draft.set(`rule.${block}.wet`, toScaled(rule.wet, 100) ?? '');
  draft.set(`rule.${block}.duration`, toScaled(rule.minutes, 60) ?? '');
  draft.set(`rule.${block}.control`, control.padEnd(16, '0'));
}

export function isOpened(rule: SoilRule, valve: WateringValve): boolean {
  return valve.isValve && rule.valves.includes(valve.number);
}

interface SoilPolicy {
  allowsWet(percent: number): boolean;
  allowsMinutes(minutes: number): boolean;
  /** The configuration has as many rule blocks as it was made with. */
  readonly hasFixedBlocks: boolean;
  /** Follows the news that a sensor's rule is stored. */
  readonly saved: string;
}

export const SOIL_POLICIES: Record<ConfigStore['edition'], SoilPolicy> = {
  standard: { allowsWet: () => true, allowsMinutes: () => true, hasFixedBlocks: false, saved: '' },
  pro: {
    allowsWet: (percent) => percent >= 0 && percent <= 100,
    allowsMinutes: (minutes) => minutes > 0,
    hasFixedBlocks: true,
    saved: '\n浇水配置保存成功！',
  },
};

/** Why the rule cannot be stored. */
export function soilRuleFault(
  { allowsWet, allowsMinutes }: SoilPolicy,
  sensor: Sensor | undefined,
  rule: SoilRule,
  valves: readonly WateringValve[],
): string | undefined {
  const [wet, minutes] = [parseNumber(rule.wet), parseNumber(rule.minutes)];
  if (!sensor) return '请选择传感器！';
  if (!valves.some((valve) => isOpened(rule, valve))) return '请选择浇水设备！';
  if (wet === undefined || !allowsWet(wet)) return '请设置湿度条件！';
  if (minutes === undefined || !allowsMinutes(minutes)) return '请设置持续分钟！';
  return undefined;
}
