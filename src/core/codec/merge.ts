import { Block, PropertyFile, readPropertyFile } from './property-file';

/** A file as it was read, as it was edited since, and as the device has it by now. */
export interface Versions {
  readonly before: PropertyFile;
  readonly mine: PropertyFile;
  readonly theirs: PropertyFile;
}

export interface Merged {
  readonly file: PropertyFile;
  /** The names of items that both have changed, each in another way; empty for what stands beside the list. */
  readonly disputed: readonly string[];
}

/**
 * Puts what was edited here into what the device has by now, item by item of one list. Settings beside the
 * list count as one item: the hour of one and the minute of another make a time that nobody meant. Where
 * both have changed the same, `winner` says whose version stays.
 */
export function merge(
  { before, mine, theirs }: Versions,
  list: Block,
  winner: 'mine' | 'theirs' = 'theirs',
): Merged {
  const disputed: string[] = [];
  /** Whether mine goes into the file. */
  const prevails = (name: string, isDisputed: boolean) => {
    if (isDisputed) disputed.push(name);
    return !isDisputed || winner === 'mine';
  };
  const [old, edited, current] = [before, mine, theirs].map((file) => itemsOf(file, list)) as [
    Item[],
    Item[],
    Item[],
  ];
  const [here, there] = [ownPairs(old, edited), pairs(old, current)];

  const replaced = new Map<number, Item>();
  const removed: number[] = [];
  const added: Item[] = [];
  old.forEach((item, i) => {
    const [my, their] = [edited[here[i]!], current[there[i]!]];
    if (isSame(my, item) || isSame(my, their)) return;
    const name = nameOf(my ?? item) || `#${i + 1}`;
    if (!prevails(name, !isSame(their, item))) return;
    if (!my) removed.push(there[i]!);
    else if (their) replaced.set(there[i]!, my);
    else added.push(my);
  });
  for (const item of edited.filter((_, place) => !here.includes(place))) {
    const twin = current.findIndex(
      (one, place) => !there.includes(place) && (isSame(one, item) || isNamesake(one, item)),
    );
    if (twin < 0) added.push(item);
    else if (!isSame(current[twin], item) && prevails(nameOf(item), true)) replaced.set(twin, item);
  }

  const settings = mine.keys().filter((key) => !isOfList(key, list));
  const differ = (a: PropertyFile, b: PropertyFile) =>
    settings.some((key) => a.get(key) !== b.get(key));
  const areSettingsMine =
    differ(mine, before) && differ(mine, theirs) && prevails('', differ(theirs, before));

  const file = theirs.edit((draft) => {
    if (areSettingsMine) for (const key of settings) draft.set(key, mine.get(key) ?? '');
    for (const [place, item] of replaced) {
      const id = draft.get(`${list}${place + 1}.id`);
      draft.setBlock(`${list}${place + 1}.`, item);
      if (id !== undefined) draft.set(`${list}${place + 1}.id`, id);
    }
    for (const place of removed.sort((a, b) => b - a)) draft.removeItem(list, place + 1);
    for (const item of added) {
      // An id that has come to mean another item is not taken back.
      const isFree = current.every((one) => one.get('id') !== item.get('id'));
      draft.setBlock(`${list}${draft.addItem(list)}.`, isFree ? item : withoutId(item));
    }
  });
  return { file, disputed };
}

type Item = PropertyFile;

function itemsOf(file: PropertyFile, list: Block): Item[] {
  return Array.from({ length: file.count(list) }, (_, i) => file.block(`${list}${i + 1}.`));
}

const isOfList = (key: string, list: Block) =>
  key.startsWith(list) && /^(\d+\.|size$)/.test(key.slice(list.length));

const withoutId = (item: Item) =>
  readPropertyFile(
    item
      .toText()
      .split('^')
      .filter((entry) => !entry.startsWith('id='))
      .join('^'),
  );

const nameOf = (item: Item) => item.get('name') ?? '';
const isNamesake = (a: Item, b: Item) => nameOf(a) !== '' && nameOf(a) === nameOf(b);

/** An item's id serves those who refer to it: nobody edits it. */
function isSame(a: Item | undefined, b: Item | undefined, except: readonly string[] = ['id']) {
  if (!a || !b) return a === b;
  const keys = new Set([...a.keys(), ...b.keys()]);
  return [...keys].every((key) => except.includes(key) || a.get(key) === b.get(key));
}

/** Where each item of a list stands in its later version; -1 for one that is no more. */
function pairs(old: readonly Item[], later: readonly Item[]): number[] {
  const partners = old.map(() => -1);
  const pair = (isPartner: (item: Item, other: Item) => boolean) =>
    old.forEach((item, i) => {
      if (partners[i]! >= 0) return;
      partners[i] = later.findIndex(
        (other, place) => !partners.includes(place) && isPartner(item, other),
      );
    });
  pair((item, other) => isSame(item, other));
  pair((item, other) => nameOf(item) === nameOf(other));
  // It was renamed.
  pair((item, other) => isSame(item, other, ['id', 'name']));
  return partners;
}

/** Places count here: what was changed and renamed at once stays where it was, behind the same item. */
function ownPairs(old: readonly Item[], edited: readonly Item[]): number[] {
  const partners = pairs(old, edited);
  old.forEach((_, i) => {
    const next = i === 0 ? 0 : partners[i - 1]! + 1;
    const isFree = next < edited.length && !partners.includes(next);
    if (partners[i]! < 0 && isFree && (i === 0 || next > 0)) partners[i] = next;
  });
  return partners;
}
