/*
 * Keeps a configuration as a map from dotted keys to text, with edits on single keys, blocks and
 * numbered lists. Blocks are found by their prefix, items by the number after it, and where the
 * numbers start depends on the list. Single values go through `set`, which checks them and cuts a
 * list to its new length; blocks and items move as text that is already in the map. A fault can
 * leave a change half done, which is why the store edits a `copy`.
 */
import { countKeyOf, countedList, firstItem, isCountKey } from './config-keys';
import type { Block, ConfigDraft } from './config-draft';
import { readCount, validateArrayLength, valueText } from './config-values';

/** A configuration as its flat keys. Prefixes end in their dot: task 3 is not task 30. */
export abstract class FlatConfig implements ConfigDraft {
  constructor(protected readonly entries = new Map<string, string>()) {}

  /** The longest list that the controller takes. */
  protected abstract readonly mostItems: number;

  abstract copy(): FlatConfig;

  /** The configuration as the controller keeps it. */
  abstract toText(): string;

  get(key: string): string | undefined {
    return this.entries.get(key);
  }

  keys(block?: Block): string[] {
    const keys = [...this.entries.keys()];
    return block ? keys.filter((key) => key.startsWith(block)) : keys;
  }

  /**
   * A list whose length is missing, no number or beyond belief is as long as its items reach: none is
   * lost, and a damaged number stops no page.
   */
  count(list: Block): number {
    const path = list.slice(0, -1);
    const declared = this.entries.get(countKeyOf(path));
    const count = declared === undefined ? undefined : readCount(declared);
    if (count !== undefined) return count;
    const first = firstItem(path);
    let reach = 0;
    for (const key of this.entries.keys()) {
      const item = itemNumber(key, list);
      // Item 12 of a list that starts at 1 reaches 12; item 1 of one that starts at 0 reaches 2.
      if (item !== undefined) reach = Math.max(reach, item - first + 1);
    }
    return reach;
  }

  set(key: string, value: string | number | boolean): void {
    let text = valueText(key, value);
    if (isCountKey(key)) {
      const count = validateArrayLength(text, key, this.mostItems);
      // Comes after the check, so a refused length cuts nothing.
      this.cutList(key, count);
      text = String(count);
    }
    this.entries.set(key, text);
  }

  setOptional(key: string, value: string | number | boolean | null | undefined): void {
    if (value === undefined || value === null || String(value).trim() === '') this.remove(key);
    else this.set(key, value);
  }

  remove(key: string): void {
    this.entries.delete(key);
  }

  removeBlock(block: Block): void {
    for (const key of this.keys(block)) this.remove(key);
  }

  copyBlock(from: Block, to: Block): void {
    if (from === to) return;
    // Collected before the target is emptied, in case one block lies within the other.
    const copied = [...this.entries].filter(([key]) => key.startsWith(from));
    this.removeBlock(to);
    for (const [key, text] of copied) this.entries.set(to + key.slice(from.length), text);
  }

  moveBlock(from: Block, to: Block): void {
    if (from === to) return;
    this.copyBlock(from, to);
    this.removeBlock(from);
  }

  arrange(list: Block, order: readonly (number | undefined)[]): void {
    const items = new Map<number, [rest: string, text: string][]>();
    for (const [key, text] of this.entries) {
      const item = itemNumber(key, list);
      if (item === undefined) continue;
      // 'warn.12.type' leaves '.type', which fits behind any new number.
      const rest = key.slice(list.length + String(item).length);
      const entries = items.get(item);
      if (entries) entries.push([rest, text]);
      else items.set(item, [[rest, text]]);
      // Items leave the map before any is written back, so those that `order` does not name are
      // gone and no old entry mixes with a new one.
      this.entries.delete(key);
    }
    const path = list.slice(0, -1);
    const first = firstItem(path);
    order.forEach((source, position) => {
      // A number that is named twice is copied twice; undefined or an unknown number leaves its
      // position empty.
      const entries = source === undefined ? undefined : items.get(source);
      for (const [rest, text] of entries ?? []) {
        this.entries.set(`${list}${position + first}${rest}`, text);
      }
    });
    if (isCountKey(countKeyOf(path))) this.set(countKeyOf(path), order.length);
  }

  removeItem(list: Block, removed: number): void {
    const first = firstItem(list.slice(0, -1));
    // Gaps count as items too. Removing 2 from 1, 2, 3 gives the order 1, 3, and item 3 becomes 2.
    const items = Array.from({ length: this.count(list) }, (_, position) => position + first);
    this.arrange(
      list,
      items.filter((item) => item !== removed),
    );
  }

  /** Items beyond a list's length would come back to life with the next item that is added. */
  private cutList(countKey: string, count: number): void {
    const path = countedList(countKey);
    // The first number to be cut: a length of 2 gives 3 when the list starts at 1, and 2 when it
    // starts at 0.
    const end = count + firstItem(path);
    for (const key of this.entries.keys()) {
      const item = itemNumber(key, `${path}.`);
      if (item !== undefined && item >= end) this.entries.delete(key);
    }
  }
}

/** The number that follows the list's prefix. */
function itemNumber(key: string, list: Block): number | undefined {
  if (!key.startsWith(list)) return undefined;
  const end = key.indexOf('.', list.length);
  const segment = key.slice(list.length, end < 0 ? undefined : end);
  // 'size' and '01' are no items. Without leading zeros a number is as long as its text, which
  // `arrange` relies on to find the rest.
  return /^(0|[1-9][0-9]*)$/.test(segment) ? Number(segment) : undefined;
}
