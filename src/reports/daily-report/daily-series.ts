import { ReportSeries } from '@core/charts/line-report';
import { nameAt } from '@core/outputs/names';
import { DailyHistory, curtainOf, readerOf, relayOf } from '../daily-history';

/** A line of the chart. Its `valueOf` is given the history, which changes with each query. */
export interface DailySeries extends Omit<ReportSeries<never>, 'valueOf'> {
  readonly valueOf: (history: DailyHistory, record: number) => number;
}

/** Light is drawn in thousands of lux, beside the other values, but the tooltip gives it in lux. */
const inLux = (value: number) => String(Math.round(value * 1000));

/** What sensors measure, in the order of the lines. */
export const SENSORS = {
  temperature: { label: '温度', name: '温度', valueOf: readerOf('temperature', 10) },
  wet: { label: '湿度', name: '湿度', valueOf: readerOf('humidity', 10) },
  lux: { label: '光照', name: '光照', valueOf: readerOf('writtenLight') },
  lux100: {
    label: '光照/1000',
    name: '光照/1000',
    valueOf: readerOf('light', 1000),
    inWords: inLux,
  },
  air_temp: { label: '气温', name: '气温', valueOf: readerOf('airTemperature', 10) },
  air_wet: { label: '大气湿度', name: '气湿', valueOf: readerOf('airHumidity', 10) },
  air_light: { label: '外光照', name: '外光照', valueOf: readerOf('airLight') },
  air_light1000: {
    label: '外光照/1000',
    name: '外光照/1000',
    valueOf: readerOf('airLight', 1000),
    inWords: inLux,
  },
  radi: { label: '辐射', name: '辐射', valueOf: readerOf('radiation') },
  co2: { label: 'CO2', name: '二氧化碳', valueOf: readerOf('co2') },
  vfd: { label: '湿度赤字', name: '湿度赤字', valueOf: readerOf('deficit', 10) },
  leaf_temp: { label: '叶片温度', name: '叶片温度', valueOf: readerOf('leafTemperature', 10) },
  par: { label: '光合有效辐射PAR(UMOL/S)', name: '有效辐射', valueOf: readerOf('par') },
} as const satisfies Record<string, DailySeries>;

const S = SENSORS;

export const PHONE_SENSORS: readonly DailySeries[] = [
  ...[S.temperature, S.wet, S.lux100, S.air_temp, S.air_light1000, S.co2],
  ...[S.radi, S.lux, S.air_wet, S.vfd, S.leaf_temp, S.par],
];

export const MAIN_SENSORS: readonly DailySeries[] = [
  ...[S.temperature, S.wet, S.lux100, S.air_temp, S.air_light1000, S.radi],
];

export const OTHER_SENSORS: readonly DailySeries[] = [
  ...[S.lux, S.air_light, S.co2, S.air_wet, S.vfd, S.leaf_temp, S.par],
];

/** Where the names of the curtains stand among those of the devices. */
const CURTAIN_NAMES = [9, 10, 11, 12, 13, 14, 15, 16, 24, 25, 26, 27];
const RELAYS = Array.from({ length: 32 }, (_, relay) => relay);

/**
 * Returns the lines for a controller's curtains and relays; none before it has told their names. Several
 * outputs of a site may have one name, or that of something a sensor measures. The chart tells lines apart by
 * their names, so each gets one of its own.
 */
export function outputSeries(
  deviceNames: readonly string[],
  relayNames: readonly string[],
): { curtains: readonly DailySeries[]; relays: readonly DailySeries[] } {
  const taken = new Set<string>(Object.values(SENSORS).map(({ name }) => name));
  const lines = (
    kind: string,
    names: readonly string[],
    places: readonly number[],
    valueIn: (history: DailyHistory, record: number, output: number) => number,
  ): DailySeries[] => {
    if (names.length === 0) return [];
    return places.map((place, output) => {
      const label = nameAt(names, place);
      const name = taken.has(label) ? `${label} (${kind}${output + 1})` : label;
      taken.add(name);
      return { label, name, valueOf: (history, record) => valueIn(history, record, output) };
    });
  };
  return {
    curtains: lines('幕布', deviceNames, CURTAIN_NAMES, curtainOf),
    relays: lines('开关', relayNames, RELAYS, relayOf),
  };
}
