import { parseNumber } from '../numbers';

/** A row that a device adds to the menu of its page. */
export interface MenuEntry {
  name: string;
  /** A command, a further screen, a page or a form of the device. */
  file: string;
}

/** Returns the rows of a device's menu file, or undefined if the file is no menu. */
export function menuEntries(file: ReadonlyMap<string, string>): MenuEntry[] | undefined {
  const size = parseNumber(file.get('size'));
  if (size === undefined || size < 0) return undefined;
  const rows = Array.from({ length: Math.min(size, 1000) }, (_, i) => ({
    name: file.get(`menu.${i + 1}.name`) ?? '',
    file: file.get(`menu.${i + 1}.file`) ?? '',
  }));
  return rows.filter((row) => row.name !== '');
}
