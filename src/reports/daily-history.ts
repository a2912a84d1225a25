import { dayText } from '@core/dates';
import { Device } from '@core/device';
import { ConfigFileQueryService } from '@core/services/config-files';

/** One record of a day's file, taken apart */
interface Entry {
  readonly temperature: string | undefined;
  readonly fields: readonly string[];
  /** Older controllers write neither relays nor curtains. */
  readonly relays?: readonly string[];
  readonly curtains?: readonly string[];
}

type Reader = (entry: Entry) => number;

/** `empty` is what a field that was left empty stands for, `missing` one behind the end of the record. */
const field =
  (place: number, { empty = 0, missing = NaN } = {}): Reader =>
  ({ fields }) =>
    fields[place] === '' ? empty : numberIn(fields[place], missing);

const QUANTITIES = {
  temperature: ({ temperature }) => numberIn(temperature),
  humidity: field(1),
  light: field(2),
  /** As it was written: nothing stays nothing. */
  writtenLight: field(2, { empty: NaN }),
  airTemperature: field(20),
  airHumidity: field(21),
  airLight: field(22),
  co2: field(25, { empty: NaN }),
  deficit: field(35, { missing: 0 }),
  radiation: field(36),
  /** Controllers without a radiation sensor write the temperature of the leaves there. */
  leafTemperature: field(36, { missing: 0 }),
  par: field(37),
} as const satisfies Record<string, Reader>;

type Quantity = keyof typeof QUANTITIES;

const NAMES = Object.keys(QUANTITIES);
const RELAYS = NAMES.length;
const FIRST_CURTAIN = RELAYS + 1;
const CURTAINS = 12;

const READERS: readonly Reader[] = [
  ...Object.values(QUANTITIES),
  // One bit for each
  ({ relays }) => relays?.reduce((on, state, i) => on + (state === '1' ? 2 ** i : 0), 0) ?? NaN,
  ...Array.from(
    { length: CURTAINS },
    (_, i): Reader =>
      ({ curtains }) =>
        numberIn(curtains?.[i]),
  ),
];

function numberIn(text: string | undefined, missing = NaN): number {
  const value = text === undefined ? missing : Number(text);
  return isFinite(value) ? value : NaN;
}

/** Numbers as they stand in the file; NaN where there is none. */
type Column = Float32Array | Float64Array;

/**
 * What a controller wrote down of a zone. A year of minutes has half a million records: of each only what
 * can be drawn is kept.
 */
export interface DailyHistory {
  /** `yyyyMMddHHmmss` as numbers */
  readonly moments: Float64Array;
  /** One for each of the readers */
  readonly columns: readonly Column[];
}

/** The first field: the time and behind it the temperature */
const HEAD = /^[^\S\t]*(\d\d):(\d\d):(\d\d)(?:[^\S\t]+(\S+))?(?=\s|$)/;

const FIRST_RELAYS = { place: 38, count: 8 };

/** The records of one day's file, in its order; what does not begin with a time is no record. */
export function readDailyHistory(day: string, text: string): DailyHistory {
  const moments: number[] = [];
  const columns = READERS.map((): number[] => []);
  for (const record of text.split('^')) {
    const [, hours, minutes, seconds, temperature] = HEAD.exec(record) ?? [];
    if (!seconds) continue;
    moments.push(Number(day + hours + minutes + seconds));
    const fields = record.split('\t');
    const lists = fields.slice(FIRST_RELAYS.place).map((list) => list.split('#'));
    const [first, others, curtains] = lists;
    const outputs = first && others && curtains && { relays: allRelays(first, others), curtains };
    const entry = { temperature, fields, ...outputs };
    READERS.forEach((read, i) => columns[i]!.push(read(entry)));
  }
  return { moments: Float64Array.from(moments), columns: columns.map(columnOf) };
}

function allRelays(first: readonly string[], others: readonly string[]): string[] {
  return [...Array.from({ length: FIRST_RELAYS.count }, (_, i) => first[i] ?? ''), ...others];
}

/** Sensors give few digits: mostly half the memory holds them exactly. */
function columnOf(values: readonly number[]): Column {
  const isShort = values.every((value) => isNaN(value) || Math.fround(value) === value);
  return isShort ? Float32Array.from(values) : Float64Array.from(values);
}

/** Several days as one, each of them in the order of its times. */
export function joinDays(days: readonly DailyHistory[]): DailyHistory {
  const orders = days.map(({ moments }) =>
    Uint32Array.from(moments.keys()).sort((one, other) => moments[one]! - moments[other]!),
  );
  const length = days.reduce((sum, { moments }) => sum + moments.length, 0);
  const fill = <C extends Column>(joined: C, parts: readonly Column[]): C => {
    let at = 0;
    parts.forEach((part, day) => {
      for (const row of orders[day]!) joined[at++] = part[row]!;
    });
    return joined;
  };
  return {
    moments: fill(
      new Float64Array(length),
      days.map((day) => day.moments),
    ),
    columns: READERS.map((_, i) => {
      const parts = days.map(({ columns }) => columns[i]!);
      const isShort = parts.every((part) => part instanceof Float32Array);
      return fill(isShort ? new Float32Array(length) : new Float64Array(length), parts);
    }),
  };
}

const RELAY_ON = 10;

/** Reads a quantity of a record; NaN where it has none. */
export function readerOf(quantity: Quantity, divisor = 1) {
  const column = NAMES.indexOf(quantity);
  return ({ columns }: DailyHistory, record: number): number => columns[column]![record]! / divisor;
}

export function relayOf({ columns }: DailyHistory, record: number, relay: number): number {
  const on = columns[RELAYS]![record]!;
  if (isNaN(on)) return NaN;
  return (on >>> relay) & 1 ? RELAY_ON : 0;
}

export function curtainOf({ columns }: DailyHistory, record: number, curtain: number): number {
  return columns[FIRST_CURTAIN + curtain]![record]!;
}

/** `yyyyMMdd` and `HH:mm:ss` */
export function timeOf({ moments }: DailyHistory, record: number): { day: string; time: string } {
  const [, day = '', hours, minutes, seconds] =
    /(\d{8})(..)(..)(..)/.exec(String(moments[record])) ?? [];
  return { day, time: `${hours}:${minutes}:${seconds}` };
}

/** What the controller of a zone wrote down on one day; without its end when the answer broke off. */
export async function queryDay(
  files: ConfigFileQueryService,
  device: Device,
  day = dayText(new Date()),
  group?: string,
): Promise<{ history: DailyHistory; isWhole: boolean }> {
  const path = `data/${device.serial}/${day}.dat`;
  const { records, isWhole } = await files.queryRecords(device, path, { group });
  return { history: readDailyHistory(day, records), isWhole };
}
