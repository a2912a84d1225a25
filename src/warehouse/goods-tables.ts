import { Winner } from '@core/codec/merge';
import { parseNumber } from '@core/numbers';
import { lastDevice } from '@core/session/last-device';
import {
  Code,
  ParameterEntry,
  ParameterTable,
  StockLine,
  TABLE,
  isSameCode,
} from './warehouse-messages';

/** What the warehouse calls its stores, racks, goods and reasons. */
type GoodsTables = Readonly<Record<keyof typeof TABLE, readonly ParameterEntry[]>>;

export const NO_TABLES: GoodsTables = {
  stores: [],
  racks: [],
  goods: [],
  reasonsIn: [],
  reasonsOut: [],
};

export function goodsTables(tables: readonly ParameterTable[]): GoodsTables {
  const named = Object.entries(TABLE).map(([name, type]) => {
    const table = tables.find(({ code }) => isSameCode(code, type));
    return [name, table?.data ?? []];
  });
  return Object.fromEntries(named) as GoodsTables;
}

export function entryOf(table: readonly ParameterEntry[], code: Code): ParameterEntry | undefined {
  return table.find(({ p_value }) => isSameCode(p_value, code));
}

/** The last one where several have one code */
export function lastPlaceOf(table: readonly ParameterEntry[], code: Code): number | undefined {
  return table.reduce<number | undefined>(
    (last, { p_value }, place) => (isSameCode(p_value, code) ? place : last),
    undefined,
  );
}

/**
 * What was edited, put into the entry as it is now. Where both sides have changed the same, or the user had not
 * seen the entry, the winner's version stays. A field that `mine` leaves out was not edited.
 */
export function mergedEntry(
  before: ParameterEntry | undefined,
  mine: ParameterEntry,
  theirs: ParameterEntry,
  winner: Winner,
): { entry: ParameterEntry; isDisputed: boolean } {
  const merged = (field: 'p_desc' | 'p_remark') => {
    const [old, edited, present] = [
      before && (before[field] ?? ''),
      mine[field],
      theirs[field] ?? '',
    ];
    if (edited === undefined || edited === old || edited === present) {
      return { text: present, isDisputed: false };
    }
    const isDisputed = present !== old;
    return { text: isDisputed && winner === 'theirs' ? present : edited, isDisputed };
  };
  const [desc, remark] = [merged('p_desc'), merged('p_remark')];
  return {
    entry: { ...theirs, p_desc: desc.text, p_remark: remark.text },
    isDisputed: desc.isDisputed || remark.isDisputed,
  };
}

export function choicesOf(table: readonly ParameterEntry[]): { value: string; text: string }[] {
  return table.map(({ p_value, p_desc }) => ({ value: String(p_value), text: p_desc }));
}

/** Codes that are no numbers count for nothing. */
export function highestCode(table: readonly ParameterEntry[]): number {
  return Math.max(0, ...table.map(({ p_value }) => parseNumber(p_value) ?? 0));
}

export function isSameLine(one: StockLine, other: StockLine): boolean {
  return (['store_id', 'rack_id', 'goods_id'] as const).every((part) =>
    isSameCode(one[part], other[part]),
  );
}

/** What is moved of a line. Stock moves under the user of the device that was opened last. */
export function partsOf({ store_id, rack_id, goods_id }: StockLine) {
  const { usercode } = lastDevice.read();
  return { store: store_id, rack: rack_id, goods: goods_id, usercode };
}
