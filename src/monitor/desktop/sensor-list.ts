import { fromScaled } from '@core/numbers';

/** Where a sensor's value stands in the controller's table, and how it is shown. */
export interface SensorDescriptor {
  /** Row of the table, from 0. */
  num: number;
  /** Place in the row, from 0. */
  seq: number;
  cn: string;
  en: string;
  /** Decimals that the raw value holds. */
  dec: number;
  unit: string;
}

/** For controllers without a readable sensor file. */
export const DEFAULT_SENSORS: readonly SensorDescriptor[] = [
  { num: 0, seq: 0, cn: '温度', en: 'Temperature', dec: 1, unit: '℃' },
  { num: 1, seq: 0, cn: '湿度', en: 'Humility', dec: 1, unit: '%' },
  { num: 2, seq: 0, cn: 'CO2', en: 'CO2', dec: 0, unit: 'PPM' },
  { num: 3, seq: 0, cn: '光照', en: 'Light', dec: 0, unit: 'LUX' },
];

/** Reads the controller's sensor file; undefined when it is no XML. */
export function readSensorFile(reply: string): SensorDescriptor[] | undefined {
  const text = reply.slice(Math.max(0, reply.indexOf('<')));
  const file = new DOMParser().parseFromString(text, 'text/xml');
  if (file.querySelector('parsererror')) return undefined;
  return [...file.querySelectorAll('house > sensors > sensor')].map((sensor) => {
    const text = (name: string) => sensor.getAttribute(name) ?? '';
    return {
      num: Number(text('num')),
      seq: Number(text('seq')),
      cn: text('cn'),
      en: text('en'),
      dec: Number(text('decimal')),
      unit: text('unit'),
    };
  });
}

interface SensorValue {
  label: string;
  value: string;
}

/** The sensors' values in the controller's table, two to a row; a list of one or two shows none. */
export function sensorRows(sensors: readonly SensorDescriptor[], reply: string): SensorValue[][] {
  const table = reply.split('^')[2];
  if (sensors.length < 3 || table === undefined) return [];
  const raw = table.split('#').map((row) => row.split('|'));
  const values = sensors.map(({ num, seq, cn, en, dec, unit }) => {
    const value = raw[num]?.[seq];
    const shown = value && (dec > 0 ? fromScaled(value, 10 ** dec) : value);
    return { label: cn + en, value: shown ? shown + unit : '' };
  });
  return values.flatMap((_, i) => (i % 2 === 0 ? [values.slice(i, i + 2)] : []));
}
