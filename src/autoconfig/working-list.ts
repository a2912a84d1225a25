import { itemNumbers } from './list-items';
import { firstItem } from './store/config-keys';
import { Block, ConfigDraft, ConfigReader } from './store/config-store';

interface Row<T> {
  readonly value: T;
  /** Place of the row's item in the stored list, from 0. A new row has none. */
  readonly stored?: number;
}

/**
 * A list that a page edits first and stores on submit. Each row knows its stored item, so that settings in it
 * that the app does not know travel with the row. A list never changes: each edit returns another list, to be
 * held in a signal. Positions count from 0. A value can hold a working list of its own.
 */
export class WorkingList<T> {
  readonly values: readonly T[];

  private constructor(private readonly rows: readonly Row<T>[]) {
    this.values = rows.map(({ value }) => value);
  }

  static empty<T>(): WorkingList<T> {
    return new WorkingList<T>([]);
  }

  /** Creates a list of new rows, which have no stored items yet. */
  static of<T>(values: readonly T[]): WorkingList<T> {
    return new WorkingList(values.map((value) => ({ value })));
  }

  /** Reads a stored list. `readItem` is given the block of each item, and the item's number in the keys. */
  static read<T>(
    config: ConfigReader,
    list: Block,
    readItem: (item: Block, number: number) => T,
  ): WorkingList<T> {
    return new WorkingList(
      itemNumbers(config, list).map((number, stored) => ({
        value: readItem(`${list}${number}.`, number),
        stored,
      })),
    );
  }

  /** Adds a value at the end, or puts it in place of the first value for which `isSame` is true. */
  add(value: T, isSame: (other: T) => boolean = () => false): WorkingList<T> {
    const position = this.values.findIndex(isSame);
    return position < 0
      ? new WorkingList([...this.rows, { value }])
      : this.replace(position, value);
  }

  replace(position: number, value: T): WorkingList<T> {
    return new WorkingList(this.rows.map((row, i) => (i === position ? { ...row, value } : row)));
  }

  remove(position: number): WorkingList<T> {
    return new WorkingList(this.rows.filter((_, i) => i !== position));
  }

  map(change: (value: T) => T): WorkingList<T> {
    return new WorkingList(this.rows.map((row) => ({ ...row, value: change(row.value) })));
  }

  /** Exchanges a row with its neighbour. At the ends of the list nothing happens. */
  move(position: number, by: 1 | -1): WorkingList<T> {
    const [row, other] = [this.rows[position], this.rows[position + by]];
    if (!row || !other) return this;
    const rows = [...this.rows];
    rows[position] = other;
    rows[position + by] = row;
    return new WorkingList(rows);
  }

  sort(compare: (one: T, other: T) => number): WorkingList<T> {
    return new WorkingList([...this.rows].sort((a, b) => compare(a.value, b.value)));
  }

  /** Puts this list in place of the stored one. The page has to go on with `asWritten` afterwards. */
  write(
    draft: ConfigDraft,
    list: Block,
    writeItem: (item: Block, value: T, number: number) => void,
  ): void {
    const first = firstItem(list.slice(0, -1));
    draft.arrange(
      list,
      this.rows.map(({ stored }) => (stored === undefined ? undefined : stored + first)),
    );
    this.values.forEach((value, i) => writeItem(`${list}${i + first}.`, value, i + first));
  }

  /**
   * Returns the list with the places that `write` gave its items. `inner` does the same for lists inside the
   * values.
   */
  asWritten(inner = (value: T) => value): WorkingList<T> {
    return new WorkingList(this.values.map((value, stored) => ({ value: inner(value), stored })));
  }
}
