import { breaksCaretText, caretEntries, plainValue } from './caret-text';

/** A prefix of keys with its closing dot, so that group 3 is not taken for group 30. */
export type Block = `${string}.`;

/**
 * A key=value file of a device. Devices take such files whole only, so what is written back is the
 * file that was read with one change made: content that the app does not know stays as it is, and
 * the old file is still in hand when the new one is refused or lost on its way.
 */
export type PropertyFile = Pick<
  PropertyDraft,
  'get' | 'keys' | 'count' | 'block' | 'edit' | 'toText'
>;

/** An empty text is a valid empty file. */
export function readPropertyFile(text: string): PropertyFile {
  return new PropertyDraft(caretEntries(text));
}

/** A file that can be changed, as `edit` gives it to its callback. */
export class PropertyDraft {
  constructor(private readonly entries: Map<string, string>) {}

  get(key: string): string | undefined {
    const stored = this.entries.get(key);
    return stored === undefined ? undefined : plainValue(stored);
  }

  keys(): string[] {
    return [...this.entries.keys()];
  }

  /**
   * Returns how many items a list such as `group.` has. An absurdly large size is limited, so that no page hangs.
   * Without a readable size the items themselves are counted: a list taken for empty would lose them when the
   * file is written back.
   */
  count(list: Block): number {
    const size = this.get(`${list}size`) ?? '';
    if (/^\d+$/.test(size)) return Math.min(Number(size), this.entries.size);
    const places = [...this.entries.keys()]
      .filter((key) => key.startsWith(list))
      .map((key) => Number(/^\d{1,4}(?=\.|$)/.exec(key.slice(list.length))?.[0] ?? NaN))
      .filter((place) => !isNaN(place));
    // Some lists begin with item 0.
    return Math.max(0, ...places) + (places.includes(0) ? 1 : 0);
  }

  /** Returns the entries under the prefix as a file of their own. */
  block(prefix: Block): PropertyFile {
    const inside = [...this.entries].filter(([key]) => key.startsWith(prefix));
    return new PropertyDraft(
      new Map(inside.map(([key, stored]) => [key.slice(prefix.length), stored])),
    );
  }

  /** Returns a changed copy of the file. What `change` throws is passed on. */
  edit(change: (draft: PropertyDraft) => void): PropertyFile {
    const draft = new PropertyDraft(new Map(this.entries));
    change(draft);
    return draft;
  }

  /** Returns the file's text without an end mark. */
  toText(): string {
    return [...this.entries].map(([key, stored]) => `${key}=${stored}`).join('^');
  }

  set(key: string, value: string | number): void {
    const text = String(value).trim();
    // A value that was not edited keeps its stored text, with the remark behind it.
    if (text === this.get(key)) return;
    if (breaksCaretText(text)) throw new Error(`^ = #: ${text}`);
    this.entries.set(key, text);
  }

  removeBlock(prefix: Block): void {
    for (const key of [...this.entries.keys()])
      if (key.startsWith(prefix)) this.entries.delete(key);
  }

  /** Puts a block in the place of all that stood under the prefix. */
  setBlock(prefix: Block, content: PropertyFile): void {
    this.removeBlock(prefix);
    for (const [key, stored] of caretEntries(content.toText())) {
      this.entries.set(prefix + key, stored);
    }
  }

  /** Adds a last item and returns its number. Entries that an older, longer list has left there are removed. */
  addItem(list: Block): number {
    const number = this.count(list) + 1;
    this.removeBlock(`${list}${number}.`);
    this.set(`${list}size`, number);
    return number;
  }

  /** Removes an item. The items behind it move up with all their entries. */
  removeItem(list: Block, removed: number): void {
    const count = this.count(list);
    for (let item = removed; item < count; item++) {
      this.setBlock(`${list}${item}.`, this.block(`${list}${item + 1}.`));
    }
    this.removeBlock(`${list}${count}.`);
    this.set(`${list}size`, count - 1);
  }
}
