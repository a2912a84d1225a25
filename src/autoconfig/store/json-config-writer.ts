import {
  LEGACY_MEMBER,
  Place,
  countedList,
  findNode,
  isCountKey,
  isNumericSegment,
  listPlace,
  valuePlace,
} from './config-keys';
import { validateArrayLength } from './config-values';
import { Json, JsonObject, emptyObject } from './json-tree';

type Container = JsonObject | Json[];

/** The document of the settings alone; members stand in the order in which they are first needed. */
export function knownDocument(entries: ReadonlyMap<string, string>): JsonObject {
  const root = {};
  const lists = [...entries.keys()]
    .filter(isCountKey)
    .sort()
    .map((key) => {
      const path = countedList(key);
      const array = containerAt(root, [...listPlace(path)!, 0]) as Json[];
      const length = validateArrayLength(entries.get(key)!, key);
      const isTextList = findNode(path)?.items?.at(1)?.text === true;
      while (array.length < length) array.push(isTextList ? '' : {});
      return { key, array, length };
    });
  placeValues(root, entries);
  for (const { key, array, length } of lists) {
    if (array.length > length) {
      throw new Error(`配置计数字段“${key}”声明为 ${length}，但索引字段至少需要 ${array.length}`);
    }
  }
  return root;
}

function placeValues(root: JsonObject, entries: ReadonlyMap<string, string>): void {
  const homeless: string[] = [];
  /** The objects of the blocks met so far: most settings stand beside others. */
  const blocks = new Map<string, Container>();
  for (const { name, keys } of inWritingOrder(entries.keys())) {
    const node = findNode(keys[0]!);
    const isPlain = node?.text && !node.fields && !isNumericSegment(name);
    for (const key of keys) {
      const text = entries.get(key)!;
      const block = isPlain ? key.slice(0, -name.length) : '';
      const known = isPlain && blocks.get(block);
      if (known) {
        (known as JsonObject)[name] = text;
        continue;
      }
      const place = valuePlace(key);
      if (!place) {
        homeless.push(key);
        continue;
      }
      const container = containerAt(root, place);
      const step = place[place.length - 1]!;
      if (isPlain) blocks.set(block, container);
      if (Array.isArray(container)) {
        while (container.length < Number(step)) container.push('');
        container[Number(step)] = text;
      } else container[step] = text;
    }
  }
  if (homeless.length === 0) return;
  const legacy = emptyObject();
  for (const key of homeless.sort(compareKeys)) legacy[key] = entries.get(key)!;
  root[LEGACY_MEMBER] = legacy;
}

/** The object or array that holds the last step of a place, made where it is missing. */
function containerAt(root: JsonObject, place: Place): Container {
  let container: Container = root;
  for (let i = 0; i < place.length - 1; i++) {
    const step = place[i]!;
    if (Array.isArray(container)) {
      while (container.length <= Number(step)) container.push({});
      container = container[Number(step)] as Container;
    } else {
      container[step] ??= typeof place[i + 1] === 'number' ? [] : {};
      container = container[step] as Container;
    }
  }
  return container;
}

const collator = new Intl.Collator('en');

/**
 * Item numbers have no say in the order of members: keys that differ only in them stand together,
 * and only the few different forms are sorted.
 */
function inWritingOrder(keys: Iterable<string>): { name: string; keys: string[] }[] {
  const groups: { form: string; name: string; keys: string[] }[] = [];
  const forms = new Map<string, Map<string, string[]>>();
  const blocks = new Map<string, { form: string; names: Map<string, string[]> }>();
  for (const key of keys) {
    if (isCountKey(key)) continue;
    const end = key.lastIndexOf('.') + 1;
    const block = key.slice(0, end);
    let found = blocks.get(block);
    if (!found) {
      const form = block.replace(/(?<=\.)[0-9]+(?=\.)/g, '0');
      found = { form, names: forms.get(form) ?? new Map<string, string[]>() };
      forms.set(form, found.names);
      blocks.set(block, found);
    }
    const name = key.slice(end);
    const alike = found.names.get(name);
    if (alike) {
      alike.push(key);
      continue;
    }
    const group = { form: found.form + name, name, keys: [key] };
    found.names.set(name, group.keys);
    groups.push(group);
  }
  return groups.sort((a, b) => compareKeys(a.form, b.form));
}

/** The two choices of the whole installation first, then the rules, then the rest by name. */
function compareKeys(a: string, b: string): number {
  return keyClass(a) - keyClass(b) || collator.compare(a, b);
}

function keyClass(key: string): number {
  if (key === 'version') return 0;
  if (key === 'weatherlight') return 1;
  return key.startsWith('rule.') ? 2 : 3;
}
