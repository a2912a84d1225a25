import { ConfigReader } from '../../store/config-store';

/** One value to be stored, or why it cannot be. */
interface Entry {
  readonly key: string;
  readonly value: string | number;
  readonly fault?: string;
}

/** A kind of setting: how it begins, how it is read under its key, and what of it is stored there. */
interface Part<T> {
  readonly empty: T;
  read(config: ConfigReader, key: string): T;
  entries(key: string, value: T): Entry[];
}

export type SettingOf<P> = P extends Part<infer T> ? T : never;

export type Row<Column extends string = string> = Readonly<Record<Column, string>>;

/** Rows that a new table has. Longer ones are shown and kept as they are stored. */
const CURVE_ROWS = 5;

/** Stored as typed, when it passes. What is not set has no key. */
function checked(isWrong: (text: string) => boolean, fault: string): Part<string> {
  return {
    empty: '',
    read: (config, key) => config.get(key) ?? '',
    entries(key, typed) {
      const value = typed.trim();
      if (value === '') return [];
      return [{ key, value, ...(isWrong(value) && { fault }) }];
    },
  };
}

/** "1e3" and "0x10" are numbers, too. */
export const isNoNumber = (text: string) => !Number.isFinite(Number(text));

export const text = checked(() => false, '');

export const number = (label: string) => checked(isNoNumber, `${label}必须是有效数字`);

export const oneOf = (label: string, ...values: string[]) =>
  checked((text) => !values.includes(text), `${label}设置不正确`);

/** Ticked, not ticked or never set. */
export const flag: Part<boolean | undefined> = {
  empty: undefined,
  read: (config, key) => ({ '1': true, '0': false })[config.get(key) ?? ''],
  entries: (key, value) => (value === undefined ? [] : [{ key, value: value ? '1' : '0' }]),
};

/** A table: rows without any value are left out. */
export function curve<Column extends string>(
  label: string,
  ...columns: Column[]
): Part<readonly Row<Column>[]> {
  const row = (valueOf: (column: Column) => string) =>
    Object.fromEntries(columns.map((column) => [column, valueOf(column)])) as Row<Column>;
  const emptyRow = row(() => '');
  const faultOf = (values: string[], line: number) => {
    if (values.includes('')) return `${label}第${line}行请完整填写`;
    return values.some(isNoNumber) ? `${label}第${line}行必须填写有效数字` : undefined;
  };
  return {
    empty: Array.from({ length: CURVE_ROWS }, () => emptyRow),
    read: (config, key) => {
      const length = Math.max(config.count(`${key}.`), CURVE_ROWS);
      return Array.from({ length }, (_, i) =>
        row((column) => config.get(`${key}.${i + 1}.${column}`) ?? ''),
      );
    },
    entries(key, rows) {
      const filled = rows
        .map((one, i) => ({ line: i + 1, values: columns.map((column) => one[column].trim()) }))
        .filter(({ values }) => values.some((value) => value !== ''));
      const cells = filled.flatMap(({ line, values }, i) =>
        columns.map((column, n) => ({
          key: `${key}.${i + 1}.${column}`,
          value: values[n]!,
          fault: faultOf(values, line),
        })),
      );
      return [{ key: `${key}.size`, value: filled.length }, ...cells];
    },
  };
}

/** Settings side by side, checked in their order. */
export function group<T extends object>(parts: { readonly [K in keyof T]: Part<T[K]> }): Part<T> {
  const names = Object.keys(parts) as (keyof T & string)[];
  const each = (valueOf: <K extends keyof T & string>(name: K) => T[K]) =>
    Object.fromEntries(names.map((name) => [name, valueOf(name)])) as T;
  return {
    empty: each((name) => parts[name].empty),
    read: (config, key) => each((name) => parts[name].read(config, `${key}.${name}`)),
    entries: (key, value) =>
      names.flatMap((name) => parts[name].entries(`${key}.${name}`, value[name])),
  };
}

/** Curtains in the order in which they are moved. */
export function curtains<T extends { readonly curtainId: string }>(
  curtain: Part<T>,
): Part<readonly T[]> {
  return {
    empty: [],
    read: (config, key) =>
      Array.from({ length: config.count(`${key}.`) }, (_, i) =>
        curtain.read(config, `${key}.${i + 1}`),
      ),
    entries: (key, list) => [
      { key: `${key}.size`, value: list.length },
      ...list.flatMap((one, i) => {
        const at = `${key}.${i + 1}`;
        if (one.curtainId.trim() !== '') return curtain.entries(at, one);
        return [{ key: at, value: '', fault: `第${i + 1}个幕布未选择` }];
      }),
    ],
  };
}
