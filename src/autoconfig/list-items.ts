import { firstItem } from './store/config-keys';
import { Block, ConfigDraft, ConfigReader } from './store/config-store';

/** The numbers of a list's items as they stand in the keys: most lists count from 1, some from 0. */
export function itemNumbers(config: ConfigReader, list: Block): number[] {
  const first = firstItem(list.slice(0, -1));
  return Array.from({ length: config.count(list) }, (_, i) => i + first);
}

/**
 * Puts an item at a position of its list, counted from 0, and gives its block there; the others close up.
 * Without an item: a new one. Without a position: at the end.
 */
export function placeItem(
  draft: ConfigDraft,
  list: Block,
  item?: number,
  position = Infinity,
): Block {
  const others = itemNumbers(draft, list).filter((other) => other !== item);
  const before = others.slice(0, position);
  draft.arrange(list, [...before, item, ...others.slice(before.length)]);
  return `${list}${before.length + firstItem(list.slice(0, -1))}.`;
}
