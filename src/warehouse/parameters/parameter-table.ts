import { Code, ParameterEntry, TABLE } from '../warehouse-messages';
import { highestCode } from '../goods-tables';

/** Goods stand in the order of their codes, racks in that of their names, all else as it comes. */
export function sortedTable(type: Code, entries: readonly ParameterEntry[]): ParameterEntry[] {
  const keys: Record<string, 'p_value' | 'p_desc'> = {
    [TABLE.goods]: 'p_value',
    [TABLE.racks]: 'p_desc',
  };
  const key = keys[type];
  if (!key) return [...entries];
  return [...entries].sort((one, other) => compare(one[key], other[key]));
}

/** Numbers by their value, texts by their characters, whatever their case. */
function compare(one: Code, other: Code): number {
  if (typeof one === 'number' || typeof other === 'number') return Number(one) - Number(other);
  const [text, next] = [one, other].map((text) => String(text).toLowerCase()) as [string, string];
  return text > next ? 1 : text < next ? -1 : 0;
}

/** Goods without a code get the next free one. The cloud finds codes for the other tables by itself. */
export function codeToSend(type: Code, code: string, entries: readonly ParameterEntry[]): string {
  const isNew = code.trim() === '' && String(type) === String(TABLE.goods);
  return isNew ? String(highestCode(entries) + 1) : code;
}
