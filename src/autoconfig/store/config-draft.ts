/** A prefix of keys with its closing dot, such as `triggerjob.3.`: task 3 is not task 30. */
export type Block = `${string}.`;

export interface ConfigReader {
  get(key: string): string | undefined;
  /** Full keys in the configuration's order, all or those of one block. */
  keys(block?: Block): string[];
  /** How many items a list has: `count('warn.')`, `count('rule.1.group.2.rule.')`. */
  count(list: Block): number;
}

/** The configuration inside an edit. A refused key or value throws, and the whole edit is undone. */
export interface ConfigDraft extends ConfigReader {
  /** Setting a list's length drops the items beyond it. */
  set(key: string, value: string | number | boolean): void;
  /** A value that is missing or blank removes the key. */
  setOptional(key: string, value: string | number | boolean | null | undefined): void;
  remove(key: string): void;
  removeBlock(block: Block): void;
  /** Replaces everything under `to` by a copy of what stands under `from`. */
  copyBlock(from: Block, to: Block): void;
  moveBlock(from: Block, to: Block): void;
  /**
   * Rebuilds a list, its length included. `order` names each new item's old number, as in the keys,
   * or `undefined` for an item still to be filled; a number that is left out is deleted, one that
   * stands twice is copied: `arrange('warn.', [2, 1, undefined])`.
   */
  arrange(list: Block, order: readonly (number | undefined)[]): void;
  /** Those behind it move up. */
  removeItem(list: Block, item: number): void;
}
