import { parseCaretText } from '../codec/caret-text';

/**
 * The entries of a key=value file, in their order, with a copy in session storage that survives a
 * change of page and a reload. An edit lasts only after `tempStore`.
 */
export class PropertyStore {
  private entries = new Map<string, string>();

  constructor(readonly mykey: string) {
    this.tempreload();
  }

  get size(): number {
    return this.entries.size;
  }

  keys(): string[] {
    return this.inOrder().map(([key]) => key);
  }

  tempreload(): void {
    const text = sessionStorage.getItem(this.mykey);
    if (text) this.setData(text);
  }

  tempStore(): void {
    sessionStorage.setItem(this.mykey, this.toConfigString());
  }

  get(key: string): string | undefined {
    return this.entries.get(key);
  }

  set(key: string, value: string): void {
    this.entries.set(key, value);
  }

  remove(key: string): void {
    this.entries.delete(key);
  }

  resetAll(): void {
    this.entries.clear();
  }

  setData(text: string): void {
    this.entries = parseCaretText(text);
  }

  /** The prefix counts as plain text: end it with its dot, or block 1 takes block 10 along. */
  removeByPreKey(prefix: string): void {
    for (const key of [...this.entries.keys()])
      if (key.startsWith(prefix)) this.entries.delete(key);
  }

  /** Copies every entry under one prefix to the other; the old ones stay. */
  move2(from: string, to: string): void {
    for (const [key, value] of this.inOrder()) {
      if (key.startsWith(from)) this.entries.set(to + key.slice(from.length), value);
    }
  }

  /** "key=value^" for each entry, in the entries' order. */
  toConfigString(): string {
    return toText(this.inOrder());
  }

  /** The same in the order of the keys' characters: the form of uploaded files. */
  toString(): string {
    return toText([...this.entries].sort(([a], [b]) => (a < b ? -1 : a > b ? 1 : 0)));
  }

  /** Whole numbers come first, as in the files that controllers already hold. */
  private inOrder(): [string, string][] {
    const entries = [...this.entries];
    const isIndex = ([key]: [string, string]) =>
      /^(0|[1-9]\d*)$/.test(key) && Number(key) < 2 ** 32 - 1;
    const indexed = entries.filter(isIndex).sort(([a], [b]) => Number(a) - Number(b));
    return indexed.length === 0
      ? entries
      : [...indexed, ...entries.filter((entry) => !isIndex(entry))];
  }
}

function toText(entries: [string, string][]): string {
  return entries.map(([key, value]) => `${key}=${value}^`).join('');
}
