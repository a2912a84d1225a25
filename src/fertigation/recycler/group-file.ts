import { PropertyFile, readPropertyFile } from '@core/codec/property-file';

/** The keys of a recycler file in the order in which machines keep them */
interface FileOrder {
  readonly head: readonly string[];
  /** The keys of each item of the list `group.` */
  readonly group: readonly string[];
  readonly tail: readonly string[];
}

/**
 * Returns the file with its keys in this order. Keys that the app does not know come last, and groups beyond the end
 * of the list are removed.
 */
export function inFileOrder(file: PropertyFile, { head, group, tail }: FileOrder): PropertyFile {
  const count = file.count('group.');
  const groups = Array.from({ length: count }, (_, i) =>
    group.map((key) => `group.${i + 1}.${key}`),
  );
  const order = new Map([...head, ...groups.flat(), ...tail].map((key, place) => [key, place]));
  const placeOf = (item: string) => order.get(item.slice(0, item.indexOf('='))) ?? order.size;
  const items = file
    .edit((draft) => draft.set('group.size', count))
    .toText()
    .split('^')
    .filter((item) => !(Number(/^group\.(\d+)\./.exec(item)?.[1]) > count))
    .sort((a, b) => placeOf(a) - placeOf(b));
  return readPropertyFile(items.join('^'));
}
