/*
 * Keeps two things in step: the flat entries, which the base class edits, and the tree of unknown
 * parts, which is addressed by the place of the same list or block in the document. The overrides
 * that edit blocks leave the entries to the base class and apply the matching change to the tree.
 * Removed list lengths are remembered and settled in toText, since a caller may set them again
 * before the text is written.
 */
import {
  MAX_ITEMS,
  countedList,
  firstItem,
  isCountKey,
  isNumericSegment,
  isSupportedFlatKey,
  lastSegment,
  listPlace,
  placeOf,
} from './config-keys';
import type { Block } from './config-draft';
import { FlatConfig } from './flat-config';
import { parse, stringify } from './json-config-codec';
import { Json, nodeAt, withNode } from './json-tree';

/**
 * The pro edition's configuration. What its document holds beyond the known keys moves, is copied
 * and goes with the list item it belongs to.
 */
export class JsonConfig extends FlatConfig {
  protected readonly mostItems = MAX_ITEMS;
  private readonly uncounted = new Set<string>();

  constructor(
    entries: Map<string, string>,
    private unknown: Json | undefined,
  ) {
    super(entries);
  }

  static parse(text: string): JsonConfig {
    const { entries, unknown } = parse(text.trim() === '' ? '{}' : text);
    return new JsonConfig(entries, unknown);
  }

  override copy(): JsonConfig {
    // Both configurations share the tree, which works as long as it is changed through withNode
    // and not in place.
    return new JsonConfig(new Map(this.entries), this.unknown);
  }

  override toText(): string {
    this.dropListsWithoutLength();
    return stringify(this.entries, this.unknown);
  }

  override set(key: string, value: string | number | boolean): void {
    if (!isSupportedFlatKey(key)) throw new Error(`JSON 配置键“${key}”不受支持`);
    super.set(key, value);
    if (!isCountKey(key)) return;
    const place = listPlace(countedList(key))!;
    const rest = nodeAt(this.unknown, place);
    if (Array.isArray(rest)) {
      // Cuts the unknown parts of items beyond the new length: when a list goes from 3 to 1 and
      // then to 2, its second item starts without the old leftovers.
      this.unknown = withNode(this.unknown, place, rest.slice(0, Number(this.get(key))));
    }
  }

  override remove(key: string): void {
    super.remove(key);
    if (isCountKey(key)) this.uncounted.add(key);
  }

  /** An item goes whole. Of a group only the known settings go: it is about to be written anew. */
  override removeBlock(block: Block): void {
    super.removeBlock(block);
    if (isNumericSegment(lastSegment(pathOf(block)))) this.putUnknown(block, undefined);
  }

  override copyBlock(from: Block, to: Block): void {
    if (from === to) return;
    const place = placeOf(pathOf(from));
    super.copyBlock(from, to);
    // An undefined node clears the target, so unknown parts of its former content do not stay with
    // the copied settings.
    this.putUnknown(to, place && nodeAt(this.unknown, place));
  }

  override moveBlock(from: Block, to: Block): void {
    if (from === to) return;
    super.moveBlock(from, to);
    this.putUnknown(from, undefined);
  }

  override arrange(list: Block, order: readonly (number | undefined)[]): void {
    const path = pathOf(list);
    const place = listPlace(path);
    const rest = place && nodeAt(this.unknown, place);
    super.arrange(list, order);
    if (!place || !Array.isArray(rest)) return;
    const first = firstItem(path);
    // `order` holds item numbers, `rest` counts from 0: with a first item of 1, `[3, 1]` picks
    // positions 2 and 0. A new item gets undefined and so no leftovers.
    const arranged = order.map((source) =>
      source === undefined ? undefined : rest[source - first],
    );
    this.unknown = withNode(this.unknown, place, arranged as Json[]);
  }

  private putUnknown(block: Block, node: Json | undefined): void {
    const place = placeOf(pathOf(block));
    if (place) this.unknown = withNode(this.unknown, place, node);
  }

  /** The document would bring a removed list back if unknown parts of its items were left. */
  private dropListsWithoutLength(): void {
    for (const key of this.uncounted) {
      // The length was set again after the removal, so the list lives on with its unknown parts.
      if (this.entries.has(key)) continue;
      const place = listPlace(countedList(key));
      if (place) this.unknown = withNode(this.unknown, place, undefined);
    }
    this.uncounted.clear();
  }
}

const pathOf = (block: Block) => block.slice(0, -1);
