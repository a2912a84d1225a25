import type { Place } from './config-keys';

export type Json = string | number | boolean | null | Json[] | JsonObject;
export interface JsonObject {
  [member: string]: Json;
}

/** Without a prototype a member named `__proto__` is data like any other. */
export const emptyObject = (): JsonObject => Object.create(null) as JsonObject;

export function isObject(value: Json | undefined): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The known side decides the form; what only the unknown side has is kept around it. */
export function mergeConfig(unknown: Json | undefined, known: Json): Json {
  if (unknown === undefined) return known;
  if (Array.isArray(known)) {
    const rest = Array.isArray(unknown) ? unknown : [];
    return known.map((item, position) => mergeConfig(rest[position], item));
  }
  if (!isObject(known)) return known;
  const merged = Object.assign(emptyObject(), isObject(unknown) ? unknown : undefined);
  for (const name of Object.keys(known)) merged[name] = mergeConfig(merged[name], known[name]!);
  return merged;
}

export function nodeAt(root: Json | undefined, place: Place): Json | undefined {
  let node = root;
  for (const step of place) {
    if (typeof node !== 'object' || node === null || !Object.hasOwn(node, step)) return undefined;
    node = (node as JsonObject)[step];
  }
  return node;
}

/**
 * The tree with another node at the place, or with none. The given tree stays as it is: copies of a
 * configuration share it.
 */
export function withNode(
  root: Json | undefined,
  [step, ...rest]: Place,
  node: Json | undefined,
): Json | undefined {
  if (step === undefined) return node;
  const child = withNode(nodeAt(root, [step]), rest, node);
  if (child === undefined && nodeAt(root, [step]) === undefined) return root;
  if (typeof step === 'number') {
    const array = Array.isArray(root) ? [...root] : [];
    array[step] = child as Json;
    return array;
  }
  const object = Object.assign(emptyObject(), isObject(root) ? root : undefined);
  if (child === undefined) delete object[step];
  else object[step] = child;
  return object;
}
