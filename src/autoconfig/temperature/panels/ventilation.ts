/*
 * Describes the ventilation settings of a period as one tree of parts, from which the types, the
 * reading, the checks and the stored keys all follow. A key is the path through the tree, so
 * renaming a field here also renames it in the store, and settings kept under the old name are no
 * longer found. `ventilationFault` and `writeVentilation` walk the same entries, one for the
 * faults and the other for the values; a caller must ask for the fault first, since writing does
 * not look at it.
 */
import { Block, ConfigDraft, ConfigReader } from '../../store/config-store';
import {
  Row,
  SettingOf,
  curtains,
  curve,
  flag,
  group,
  isNoNumber,
  number,
  oneOf,
  text,
} from './ventilation-parts';

/** The side of a curtain that faces the wind opens by other rules than the one behind it. */
const face = (side: string) =>
  group({
    lagSeconds: number(`${side}滞后时长`),
    minimumDelaySeconds: number(`${side}最小延时`),
    responsePBand: number(`${side}快慢Pband`),
    rainMaxOpeningPercent: number(`${side}下雨最大开度`),
    temperatureOpeningCurve: curve(
      `${side}温差开度对照表`,
      'temperatureDifferenceC',
      'openingPercent',
    ),
    windSpeedInfluenceCurve: curve(
      `${side}风速影响系数表`,
      'windSpeedMps',
      'influence',
      'maxOpeningPercent',
    ),
  });

/**
 * Shared by both kinds of curtain. The id takes any text here, because `curtains` itself refuses a
 * blank one before these parts are asked.
 */
const faces = { curtainId: text, windward: face('迎风面'), leeward: face('背风面') };

const humidityCurtain = group(faces);
/**
 * The faces come first, so their faults are reported before those of the effects. Each effect also
 * stores the size of its table, even if that is 0.
 */
const temperatureCurtain = group({
  ...faces,
  lightEffect: group({
    source: oneOf('光照来源', 'indoor', 'outdoor'),
    curve: curve('气象光照影响表', 'illuminanceLux', 'influencePercent'),
  }),
  outdoorHumidityEffect: group({
    curve: curve('湿度影响表', 'humidityPercent', 'influencePercent'),
  }),
});

/** In the order in which they are checked. Values are stored as typed, in the unit of their name. */
const ventilation = group({
  entry: group({
    forcedCoolingStartTemperatureC: number('强制降温开始温度'),
    forcedHeatingStartTemperatureC: number('强制升温开始温度'),
    indoorTemperatureAboveC: number('气温上限'),
    indoorTemperatureBelowC: number('气温下限'),
    outdoorIlluminanceAboveLux: number('室外光照上限'),
    outdoorIlluminanceBelowLux: number('室外光照下限'),
    lightTemperatureInfluenceCurve: curve('光照影响设置', 'illuminanceLux', 'temperatureInfluence'),
  }),
  temperature: group({
    sequentialExecution: flag,
    targetTemperatureC: number('最佳温度'),
    deadbandC: number('温度不调节范围'),
    curtains: curtains(temperatureCurtain),
  }),
  humidity: group({
    sequentialExecution: flag,
    lowHumidityControlMode: oneOf('低湿控制', '0', '1'),
    targetRelativeHumidityPercent: number('最佳湿度'),
    deadbandPercent: number('湿度不调节范围'),
    priorityTemperatureMinC: number('湿度优先温度下限'),
    priorityTemperatureMaxC: number('湿度优先温度上限'),
    lockSeconds: number('湿度调整锁定时长'),
    curtains: curtains(humidityCurtain),
  }),
});

/**
 * Derived from the tree, so a field added there appears here by itself. The number fields are
 * strings, as typed, with '' for not set.
 */
export type VentilationConfig = SettingOf<typeof ventilation>;
export type VentilationFaceConfig = SettingOf<ReturnType<typeof face>>;
type HumidityCurtain = SettingOf<typeof humidityCurtain>;
export type TemperatureCurtain = SettingOf<typeof temperatureCurtain>;
/**
 * The two kinds carry no tag; having `lightEffect` is what tells a temperature curtain from a
 * humidity curtain.
 */
export type VentilationCurtainConfig = HumidityCurtain | TemperatureCurtain;

export function readVentilation(config: ConfigReader, period: Block): VentilationConfig {
  // `period` has to end with a dot: "rule.1.group.2." gives keys such as
  // "rule.1.group.2.ventilation.entry.indoorTemperatureAboveC". A missing key is no error; it
  // reads as '', or as `undefined` for a flag.
  return ventilation.read(config, `${period}ventilation`);
}

/** The first reason why the settings cannot be stored as they are. */
export function ventilationFault(settings: VentilationConfig): string | undefined {
  // The keys are of no interest here, so the path starts from ''.
  return ventilation.entries('', settings).find(({ fault }) => fault !== undefined)?.fault;
}

/** Replaces all that the period had. */
export function writeVentilation(
  draft: ConfigDraft,
  period: Block,
  settings: VentilationConfig,
): void {
  const entries = ventilation.entries(`${period}ventilation`, settings);
  // Needed because the entries hold only what is set: a cleared field, or the last row of a table
  // that became shorter, would otherwise stay in the store.
  draft.removeBlock(`${period}ventilation.`);
  // A table or list longer than 0 brings other keys along with its size. Sizes alone therefore
  // mean that nothing is set, and the period is left without a ventilation block.
  if (entries.every(({ key }) => key.endsWith('.size'))) return;
  for (const { key, value } of entries) draft.set(key, value);
}

/**
 * The rows and groups of `empty` are shared by the curtains made from it, so an edit must replace
 * them and not write into them.
 */
export const newTemperatureCurtain = (curtainId: string): TemperatureCurtain => ({
  ...temperatureCurtain.empty,
  curtainId,
});

export const newHumidityCurtain = (curtainId: string): HumidityCurtain => ({
  ...humidityCurtain.empty,
  curtainId,
});

export type LightInfluence = Row<'illuminanceLux' | 'temperatureInfluence'>;

/** The filled rows in one line. */
export function lightInfluenceSummary(rows: readonly LightInfluence[]): string {
  // Leaves out blank and half-filled rows: 1000 with 2 and 5000 with 4 become "1000,2#5000,4", but
  // 5000 with nothing adds no text. No filled row gives ''.
  return rows
    .map((row) => [row.illuminanceLux.trim(), row.temperatureInfluence.trim()])
    .filter((values) => !values.includes(''))
    .map((values) => values.join(','))
    .join('#');
}

export function lightInfluenceFault(rows: readonly LightInfluence[]): string | undefined {
  // A row blank in both cells is passed over. Otherwise both must be numbers and the light at
  // least 0, so "1000" with "-2" is taken and "-1" with "2" is not.
  const isWrong = rows.some(({ illuminanceLux, temperatureInfluence }) => {
    const values = [illuminanceLux.trim(), temperatureInfluence.trim()];
    if (values.every((value) => value === '')) return false;
    return values.includes('') || values.some(isNoNumber) || Number(illuminanceLux) < 0;
  });
  return isWrong ? '请完整填写光照和影响温度，光照必须为非负数' : undefined;
}
