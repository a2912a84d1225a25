import { ReportSeries } from '@core/charts/line-report';
import { nameAt } from '@core/outputs/names';
import {
  DailyHistoryRecord,
  Quantity,
  curtainOf,
  numberOf,
  relayOf,
  textOf,
} from '../daily-history';

export type DailySeries = ReportSeries<DailyHistoryRecord>;

const number = (quantity: Quantity, divisor?: number) => (record: DailyHistoryRecord) =>
  numberOf(record, quantity, divisor);
const text = (quantity: Quantity) => (record: DailyHistoryRecord) => textOf(record, quantity);

/** Light by the thousand lies beside the other values; it is still read in lux. */
const inLux = (value: number) => String(Math.round(value * 1000));

/** What sensors measure, in the order of the lines. */
export const SENSORS = {
  temperature: { label: '温度', name: '温度', valueOf: (record) => record.temperature },
  wet: { label: '湿度', name: '湿度', valueOf: number('humidity', 10) },
  lux: { label: '光照', name: '光照', valueOf: text('light') },
  lux100: {
    label: '光照/1000',
    name: '光照/1000',
    valueOf: number('light', 1000),
    inWords: inLux,
  },
  air_temp: { label: '气温', name: '气温', valueOf: number('airTemperature', 10) },
  air_wet: { label: '大气湿度', name: '气湿', valueOf: number('airHumidity', 10) },
  air_light: { label: '外光照', name: '外光照', valueOf: number('airLight') },
  air_light1000: {
    label: '外光照/1000',
    name: '外光照/1000',
    valueOf: number('airLight', 1000),
    inWords: inLux,
  },
  radi: { label: '辐射', name: '辐射', valueOf: number('radiation') },
  co2: { label: 'CO2', name: '二氧化碳', valueOf: text('co2') },
  vfd: {
    label: '湿度赤字',
    name: '湿度赤字',
    valueOf: (record) => numberOf(record, 'deficit', 10) ?? zeroIfMissing(record, 'deficit'),
  },
  leaf_temp: {
    label: '叶片温度',
    name: '叶片温度',
    valueOf: (record) => numberOf(record, 'radiation', 10) ?? zeroIfMissing(record, 'radiation'),
  },
  par: { label: '光合有效辐射PAR(UMOL/S)', name: '有效辐射', valueOf: number('par') },
} as const satisfies Record<string, DailySeries>;

/** Controllers that do not know the quantity stop before it. */
function zeroIfMissing(record: DailyHistoryRecord, quantity: Quantity): 0 | undefined {
  return textOf(record, quantity) === undefined ? 0 : undefined;
}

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
const RELAYS = 32;

/** None before the controller has told its names. */
export function curtainSeries(deviceNames: readonly string[]): DailySeries[] {
  if (deviceNames.length === 0) return [];
  return CURTAIN_NAMES.map((place, curtain) => {
    const name = nameAt(deviceNames, place);
    return { label: name, name, valueOf: (record) => curtainOf(record, curtain) };
  });
}

export function relaySeries(relayNames: readonly string[]): DailySeries[] {
  if (relayNames.length === 0) return [];
  return Array.from({ length: RELAYS }, (_, relay) => {
    const name = nameAt(relayNames, relay);
    return { label: name, name, valueOf: (record) => relayOf(record, relay) };
  });
}
