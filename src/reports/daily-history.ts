import { dayText } from '@core/dates';
import { Device } from '@core/device';
import { ConfigFileQueryService } from '@core/services/config-files';

/** What a controller wrote down of a zone at one moment. */
export interface DailyHistoryRecord {
  /** `yyyyMMdd` */
  readonly date: string;
  /** `HH:mm:ss` */
  readonly time: string;
  /** Indoors, in °C; undefined where the sensor gave no number. */
  readonly temperature: number | undefined;
  /** The record's fields as they stand in the file; the first one has the time before its value. */
  readonly data: readonly string[];
}

/** The first field: the time and behind it the temperature */
const HEAD = /^[^\S\t]*(\d\d:\d\d:\d\d)(?:[^\S\t]+(\S+))?(?=\s|$)/;

/** The records of one day's file; what does not begin with a time is no record. */
export function readDailyRecords(date: string, text: string): DailyHistoryRecord[] {
  const records: DailyHistoryRecord[] = [];
  for (const line of text.split('^')) {
    const [, time, tenths] = HEAD.exec(line) ?? [];
    if (!time) continue;
    const temperature = tenths === undefined ? undefined : scaled(tenths, 10);
    records.push({ date, time, temperature, data: line.split('\t') });
  }
  return records;
}

/** The place of each quantity among a record's fields. */
const FIELD = {
  humidity: 1,
  light: 2,
  airTemperature: 20,
  airHumidity: 21,
  airLight: 22,
  co2: 25,
  deficit: 35,
  /** Controllers without a radiation sensor write the temperature of the leaves here. */
  radiation: 36,
  par: 37,
  firstRelays: 38,
  otherRelays: 39,
  curtains: 40,
} as const;

export type Quantity = keyof typeof FIELD;

export const RELAY_ON = 10;

const FIRST_RELAYS = 8;

/** The field as it was written. */
export function textOf({ data }: DailyHistoryRecord, quantity: Quantity): string | undefined {
  return data[FIELD[quantity]];
}

/** The field as a number; one that was left empty is 0. */
export function numberOf(
  record: DailyHistoryRecord,
  quantity: Quantity,
  divisor = 1,
): number | undefined {
  const text = textOf(record, quantity);
  return text === undefined ? undefined : scaled(text, divisor);
}

function scaled(text: string, divisor: number): number | undefined {
  const value = Number(text) / divisor;
  return isFinite(value) ? value : undefined;
}

/** Older controllers write neither relays nor curtains. */
function hasOutputs({ data }: DailyHistoryRecord): boolean {
  return data.length > FIELD.curtains;
}

export function relayOf(record: DailyHistoryRecord, relay: number): number | undefined {
  if (!hasOutputs(record)) return undefined;
  const isFirst = relay < FIRST_RELAYS;
  const states = textOf(record, isFirst ? 'firstRelays' : 'otherRelays')!.split('#');
  return states[isFirst ? relay : relay - FIRST_RELAYS] === '1' ? RELAY_ON : 0;
}

export function curtainOf(record: DailyHistoryRecord, curtain: number): number | undefined {
  if (!hasOutputs(record)) return undefined;
  const position = textOf(record, 'curtains')!.split('#')[curtain];
  return position === undefined ? undefined : scaled(position, 1);
}

/** What the controller of a zone wrote down on one day, in the order of the file. */
export async function queryDay(
  files: ConfigFileQueryService,
  device: Device,
  day = dayText(new Date()),
  group?: string,
): Promise<DailyHistoryRecord[]> {
  const path = `data/${device.serial}/${day}.dat`;
  return readDailyRecords(day, await files.query(device, path, { group }));
}
