import { Block, PropertyFile, readPropertyFile } from './property-file';

/** Whose version stays where the user and somebody else have changed the same. */
export type Winner = 'mine' | 'theirs';

/** Something as it was read, as it was edited since, and as the device has it by now. */
export interface Versions<T> {
  readonly before: T;
  readonly mine: T;
  readonly theirs: T;
}

/** How the items of a list are recognised in its other versions. */
export interface ItemKind<T> {
  readonly nameOf: (item: T) => string;
  /** Compares only what users edit, which an id is not; with 'renamed' the name is left out, too. */
  readonly isSame: (one: T, other: T, except?: 'renamed') => boolean;
}

interface ItemChanges<T> {
  /** New versions of items, by their places in the device's list. */
  readonly replaced: ReadonlyMap<number, T>;
  /** Places in the device's list. */
  readonly removed: readonly number[];
  readonly added: readonly T[];
  /** The names of items that both sides have changed, each in another way. */
  readonly disputed: readonly string[];
}

/** Returns the user's edits as changes to the list that the device has by now. `winner` decides disputes. */
function changesTo<T>(
  { before, mine, theirs }: Versions<readonly T[]>,
  kind: ItemKind<T>,
  winner: Winner,
): ItemChanges<T> {
  const isSame = (one: T | undefined, other: T | undefined) =>
    one === undefined || other === undefined ? one === other : kind.isSame(one, other);
  const disputed: string[] = [];
  /** Notes a dispute, and returns whether the user's version goes into the list. */
  const prevails = (name: string, isDisputed: boolean) => {
    if (isDisputed) disputed.push(name);
    return !isDisputed || winner === 'mine';
  };
  const [here, there] = [ownPairs(before, mine, kind), pairs(before, theirs, kind)];

  const replaced = new Map<number, T>();
  const removed: number[] = [];
  const added: T[] = [];
  before.forEach((item, i) => {
    const [my, their] = [mine[here[i]!], theirs[there[i]!]];
    if (isSame(my, item) || isSame(my, their)) return;
    const name = kind.nameOf(my ?? item) || `#${i + 1}`;
    if (!prevails(name, !isSame(their, item))) return;
    if (my === undefined) removed.push(there[i]!);
    else if (their !== undefined) replaced.set(there[i]!, my);
    else added.push(my);
  });
  for (const item of mine.filter((_, place) => !here.includes(place))) {
    const name = kind.nameOf(item);
    const twin = theirs.findIndex(
      (one, place) =>
        !there.includes(place) &&
        (kind.isSame(one, item) || (name !== '' && kind.nameOf(one) === name)),
    );
    if (twin < 0) added.push(item);
    else if (!isSame(theirs[twin], item) && prevails(name, true)) replaced.set(twin, item);
  }
  return { replaced, removed, added, disputed };
}

/** Applies the user's edits to the list that the device has by now, item by item. */
export function mergeItems<T>(
  versions: Versions<readonly T[]>,
  kind: ItemKind<T>,
  winner: Winner,
): { items: readonly T[]; disputed: readonly string[] } {
  const { replaced, removed, added, disputed } = changesTo(versions, kind, winner);
  const kept = versions.theirs.flatMap((item, place) =>
    removed.includes(place) ? [] : [replaced.get(place) ?? item],
  );
  return { items: [...kept, ...added], disputed };
}

interface Merged {
  readonly file: PropertyFile;
  /** The names of items that both sides have changed; an empty name stands for the settings beside the list. */
  readonly disputed: readonly string[];
}

/**
 * Applies the user's edits to the file that the device has by now. The items of its list are merged one by one.
 * The settings beside the list count as one item: one person's hour and another's minute would make a time that
 * nobody meant.
 */
export function merge(
  { before, mine, theirs }: Versions<PropertyFile>,
  list: Block,
  winner: Winner = 'theirs',
): Merged {
  const current = itemsOf(theirs, list);
  const versions = { before: itemsOf(before, list), mine: itemsOf(mine, list), theirs: current };
  const { replaced, removed, added, disputed } = changesTo(versions, BLOCKS, winner);

  const settings = mine.keys().filter((key) => !isOfList(key, list));
  const differ = (a: PropertyFile, b: PropertyFile) =>
    settings.some((key) => a.get(key) !== b.get(key));
  const areSettingsEdited = differ(mine, before) && differ(mine, theirs);
  const areSettingsDisputed = areSettingsEdited && differ(theirs, before);

  const file = theirs.edit((draft) => {
    if (areSettingsEdited && (!areSettingsDisputed || winner === 'mine')) {
      for (const key of settings) draft.set(key, mine.get(key) ?? '');
    }
    for (const [place, item] of replaced) {
      const id = draft.get(`${list}${place + 1}.id`);
      draft.setBlock(`${list}${place + 1}.`, item);
      if (id !== undefined) draft.set(`${list}${place + 1}.id`, id);
    }
    for (const place of [...removed].sort((a, b) => b - a)) draft.removeItem(list, place + 1);
    for (const item of added) {
      // If the id belongs to another item by now, the added one goes without.
      const isFree = current.every((one) => one.get('id') !== item.get('id'));
      draft.setBlock(`${list}${draft.addItem(list)}.`, isFree ? item : withoutId(item));
    }
  });
  return { file, disputed: areSettingsDisputed ? [...disputed, ''] : disputed };
}

function itemsOf(file: PropertyFile, list: Block): PropertyFile[] {
  return Array.from({ length: file.count(list) }, (_, i) => file.block(`${list}${i + 1}.`));
}

const isOfList = (key: string, list: Block) =>
  key.startsWith(list) && /^(\d+\.|size$)/.test(key.slice(list.length));

const withoutId = (item: PropertyFile) =>
  readPropertyFile(
    item
      .toText()
      .split('^')
      .filter((entry) => !entry.startsWith('id='))
      .join('^'),
  );

/** The items of a file's list. Users never edit the id of an item: it only serves to refer to it. */
const BLOCKS: ItemKind<PropertyFile> = {
  nameOf: (item) => item.get('name') ?? '',
  isSame: (one, other, except) => {
    const keys = new Set([...one.keys(), ...other.keys()]);
    keys.delete('id');
    if (except) keys.delete('name');
    return [...keys].every((key) => one.get(key) === other.get(key));
  },
};

/** Returns the place of each item in a later version of the list; -1 for an item that is gone. */
function pairs<T>(
  old: readonly T[],
  later: readonly T[],
  { nameOf, isSame }: ItemKind<T>,
): number[] {
  const partners = old.map(() => -1);
  const pair = (isPartner: (item: T, other: T) => boolean) =>
    old.forEach((item, i) => {
      if (partners[i]! >= 0) return;
      partners[i] = later.findIndex(
        (other, place) => !partners.includes(place) && isPartner(item, other),
      );
    });
  pair((item, other) => isSame(item, other));
  pair((item, other) => nameOf(item) === nameOf(other));
  pair((item, other) => isSame(item, other, 'renamed'));
  return partners;
}

/**
 * As `pairs`, for the user's own edits. An item that was both changed and renamed is recognised by its place
 * behind the same item.
 */
function ownPairs<T>(old: readonly T[], edited: readonly T[], kind: ItemKind<T>): number[] {
  const partners = pairs(old, edited, kind);
  old.forEach((_, i) => {
    const next = i === 0 ? 0 : partners[i - 1]! + 1;
    const isFree = next < edited.length && !partners.includes(next);
    if (partners[i]! < 0 && isFree && (i === 0 || next > 0)) partners[i] = next;
  });
  return partners;
}
