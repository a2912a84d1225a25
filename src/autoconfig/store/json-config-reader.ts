/*
 * Walks a document depth first and moves the settings it recognises into flat entries such as
 * `warn.2.type`, while each step hands back the part it could not use. An undefined result means
 * that nothing is left, so the caller drops that member. The flat key grows on the way down with
 * names translated, whereas `steps` keeps the document's own names and zero-based positions for
 * error messages. Entries pile up and duplicates throw, so a reader serves one document.
 */
import {
  KeyNode,
  LEGACY_MEMBER,
  ROOT,
  childNode,
  countKeyOf,
  findNode,
  isCountKey,
  isKnownArrayPath,
  isNumericSegment,
  isSupportedFlatKey,
} from './config-keys';
import { isName, isRefusedWord } from './config-values';
import { Json, JsonObject, emptyObject, isObject } from './json-tree';

/** Takes the settings out of a document. Each step returns what it leaves behind. */
export class JsonConfigReader {
  readonly entries = new Map<string, string>();
  /** Some settings stood outside their own places. */
  isMisplaced = false;
  /** Where the reader stands in the document. */
  private readonly steps: (string | number)[] = [];

  readRoot(root: JsonObject): Json | undefined {
    return this.readMembers(root, (name, value) => {
      if (name === LEGACY_MEMBER) return this.readLegacy(value);
      if (name !== 'weather') return this.readMember(value, name, '', ROOT);
      if (!isObject(value)) throw this.fault('必须是对象');
      return this.readFields(value, 'weatherlight', ROOT.fields!.get('weatherlight'));
    });
  }

  private readLegacy(value: Json): Json | undefined {
    if (!isObject(value)) throw this.fault('必须是对象');
    return this.readMembers(value, (name, text) => {
      if (typeof text !== 'string') throw this.fault('必须使用字符串值');
      // A supported key is checked like any setting and calls for a second pass, since
      // `warn.2.type` alone says nothing of `warn.size`. Other keys are taken as they are:
      // `old.key` may hold `NaN`.
      if (isSupportedFlatKey(name)) {
        this.isMisplaced = true;
        this.addSetting(name, text);
      } else this.add(name, text);
      return undefined;
    });
  }

  private readMembers(
    object: JsonObject,
    read: (name: string, value: Json) => Json | undefined,
  ): JsonObject | undefined {
    const names = Object.keys(object);
    // An object that was empty from the start is itself something to keep; one emptied by reading
    // is not, and gives undefined.
    let rest = names.length === 0 ? emptyObject() : undefined;
    for (const name of names) {
      this.steps.push(name);
      const left = read(name, object[name]!);
      this.steps.pop();
      if (left !== undefined) (rest ??= emptyObject())[name] = left;
    }
    return rest;
  }

  private readFields(object: JsonObject, path: string, node: KeyNode | undefined) {
    return this.readMembers(object, (name, value) => {
      // `side_as_if: { enabled: '1' }` in the first trigger job gives the key
      // `triggerjob.1.side_as_if`, without `enabled`.
      if (name === node?.ownMember) return this.read(value, path, OWN_VALUE);
      if (name !== node?.items?.member) return this.readMember(value, name, path, node);
      if (!Array.isArray(value)) throw this.fault('必须是数组');
      return this.readItems(value, path, node);
    });
  }

  private readMember(value: Json, name: string, path: string, parent: KeyNode | undefined) {
    const segment = segmentOf(name, path === '');
    const key = path === '' ? segment : `${path}.${segment}`;
    // A dotted name such as `warn.2.type` spans several levels, so its node is searched by the
    // whole key rather than among the children of the parent.
    const node = segment.includes('.') ? findNode(key) : childNode(parent, segment);
    if (node && (segment.includes('.') || (isNumericSegment(segment) && !parent?.items?.named))) {
      this.isMisplaced = true;
    }
    return this.read(value, key, node);
  }

  private read(value: Json, key: string, node: KeyNode | undefined): Json | undefined {
    // Comes before the scalar check: such a setting is text as well, and its object form would be
    // refused there.
    if (isObject(value) && node?.ownMember) return this.readFields(value, key, node);
    const isValue = node?.text === true;
    const isCount = !isValue && isCountKey(key);
    const isArray = !isValue && isKnownArrayPath(key);
    if (value === null) {
      if (isValue || isCount || isArray) throw this.fault('不能使用 null');
      return value;
    }
    if (Array.isArray(value)) {
      if (isValue) throw this.fault('必须是标量值');
      return this.readItems(value, key, node);
    }
    if (isArray) throw this.fault('必须是数组');
    if (typeof value === 'object') {
      if (isValue || isCount) throw this.fault('必须是标量值');
      return this.readFields(value, key, node);
    }
    if (!isValue && !isCount) return value;
    // A count given as a value, such as `size: '3'`, has no array behind it yet; the second pass
    // takes the length from the array that stringify lays out.
    if (isCount) this.isMisplaced = true;
    this.addSetting(key, String(value));
    return undefined;
  }

  private readItems(
    array: readonly Json[],
    path: string,
    node: KeyNode | undefined,
  ): Json | undefined {
    const countKey = countKeyOf(path);
    const isCounted = isCountKey(countKey);
    if (isCounted) this.add(countKey, String(array.length));
    const first = node?.items?.first ?? 1;
    const rest = array.map((value, position) => {
      const item = String(position + first);
      this.steps.push(position);
      const left = this.read(value, `${path}.${item}`, childNode(node, item));
      this.steps.pop();
      // An empty item of a counted list needs no keeping, because the writer makes it again from
      // the length: `warnings: [{}]` leaves just `warn.size` = 1.
      return isCounted && isObject(left) && Object.keys(left).length === 0 ? undefined : left;
    });
    // `every` is true for an empty array, so an uncounted `[]` needs the length test to be kept.
    const isTaken = (isCounted || array.length > 0) && rest.every((left) => left === undefined);
    // An item that was taken whole leaves its position, so that the others keep theirs.
    return isTaken ? undefined : (rest as Json[]);
  }

  private addSetting(key: string, text: string): void {
    if (isRefusedWord(text) && !isName(key)) throw this.fault(`不能使用无效值“${text}”`);
    this.add(key, text);
  }

  private fault(rule: string): Error {
    return new Error(`JSON 配置项“${this.steps.join('.')}”${rule}`);
  }

  private add(key: string, text: string): void {
    if (this.entries.has(key)) throw new Error(`JSON 配置字段重复映射到“${key}”`);
    this.entries.set(key, text);
  }
}

const OWN_VALUE: KeyNode = { text: true };

/**
 * `rules` is renamed at each depth, so a list of that name inside a group becomes `rule` too; the
 * other two names are translated at the root alone.
 */
function segmentOf(name: string, isRoot: boolean): string {
  if (name === 'rules') return 'rule';
  if (isRoot && name === 'warnings') return 'warn';
  return isRoot && name === 'triggerjobs' ? 'triggerjob' : name;
}
