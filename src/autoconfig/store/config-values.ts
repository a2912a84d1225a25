/*
 * Turns the values that are set into text and reads list lengths back, refusing what a failed
 * calculation or a damaged text would leave.
 */
import { MAX_ITEMS } from './config-keys';

/** What a failed calculation leaves behind in place of a setting. */
export function isRefusedWord(text: string): boolean {
  return /^\s*(nan|undefined|null|-?infinity)\s*$/i.test(text);
}

/** Users may call things as they like. */
export function isName(key: string): boolean {
  return key.endsWith('.name');
}

export function valueText(key: string, value: string | number | boolean): string {
  if (value === undefined || value === null) throw new Error(`JSON 配置项“${key}”不能使用空值`);
  if (typeof value === 'number' && !Number.isFinite(value)) {
    throw new Error(`JSON 配置项“${key}”不能使用 NaN 或 Infinity`);
  }
  const text = String(value);
  // A name may read 'null', but the number NaN was refused above even for a name.
  if (isRefusedWord(text) && !isName(key))
    throw new Error(`JSON 配置项“${key}”不能使用无效值“${text}”`);
  return text;
}

/** The length that a list declares. */
export function validateArrayLength(text: string, key: string, most = MAX_ITEMS): number {
  const count = readCount(text, most);
  if (count === undefined) {
    throw new Error(`配置计数字段“${key}”必须是 0 到 ${most} 之间的整数`);
  }
  return count;
}

export function readCount(text: string, most = MAX_ITEMS): number | undefined {
  const trimmed = text.trim();
  // Keeps out what `Number` alone would accept, such as '0x10'. Blank text passes and counts as 0.
  if (!/^([+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?)?$/i.test(trimmed)) return undefined;
  const count = Number(trimmed);
  // '1e1' gives 10 and '2.5' undefined; `Math.abs` turns -0 into 0.
  return Number.isInteger(count) && count >= 0 && count <= most ? Math.abs(count) : undefined;
}
