import { parseNumber } from '@core/numbers';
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
