/*
 * Turns the text of a JSON configuration into flat entries plus whatever the reader left over, and
 * puts the two back together as text. Both directions share one limit check on the tree, so a
 * document too large to be read is refused when it is written as well. The leftover tree has to
 * travel with its entries; stringify without it writes the known settings alone.
 */
import { MAX_ITEMS } from './config-keys';
import { JsonConfigReader } from './json-config-reader';
import { knownDocument } from './json-config-writer';
import { Json, JsonObject, isObject, mergeConfig } from './json-tree';

const MAX_TEXT_LENGTH = 2 * 1024 * 1024;
const MAX_DEPTH = 64;
const MAX_NODES = 100_000;
const MAX_NAME_LENGTH = 256;

interface ParsedConfig {
  entries: Map<string, string>;
  /** What the document holds beyond the entries; it goes back where it stood. */
  unknown: Json | undefined;
}

export function parse(text: string): ParsedConfig {
  // Checked before JSON.parse so that an oversized text is not parsed at all.
  if (text.length > MAX_TEXT_LENGTH) throw new Error('JSON 配置文件超过允许的最大长度');
  const root = JSON.parse(text) as Json;
  if (!isObject(root)) throw new Error('JSON 配置的根节点必须是对象');
  validateJsonLimits(root);
  const config = read(root);
  // Settings found outside their own places may lack the length of their list: read them from there.
  return config.isMisplaced
    ? read(JSON.parse(stringify(config.entries, config.unknown)) as JsonObject)
    : config;
}

function read(root: JsonObject): ParsedConfig & { isMisplaced: boolean } {
  // Each pass needs a fresh reader: the entries of the first would count as duplicates in the
  // second.
  const reader = new JsonConfigReader();
  const unknown = reader.readRoot(root);
  return { entries: reader.entries, unknown, isMisplaced: reader.isMisplaced };
}

export function stringify(entries: ReadonlyMap<string, string>, unknown?: Json): string {
  const root = mergeConfig(unknown, knownDocument(entries));
  validateJsonLimits(root);
  const text = JSON.stringify(root, null, 2);
  // The tree check counts names and string values; quotes, indentation and numbers can still push
  // the text over the limit.
  if (text.length > MAX_TEXT_LENGTH) throw new Error('JSON 配置文件超过允许的最大长度');
  return text;
}

/** Guards against a file that would bring the app to a halt. */
function validateJsonLimits(root: Json): void {
  let nodes = 0;
  let length = 0;
  const visit = (value: Json, depth: number): void => {
    if (++nodes > MAX_NODES) throw new Error('JSON 配置节点数量超过允许的最大值');
    if (depth > MAX_DEPTH) throw new Error('JSON 配置嵌套层级超过允许的最大值');
    if (typeof value === 'string') {
      length += value.length;
      if (length > MAX_TEXT_LENGTH) throw new Error('JSON 配置内容超过允许的最大长度');
    } else if (typeof value === 'number' && !Number.isFinite(value)) {
      // JSON.parse turns `1e999` into Infinity, which JSON.stringify would write as null.
      throw new Error('JSON 配置不能包含 NaN 或 Infinity');
    } else if (Array.isArray(value)) {
      if (value.length > MAX_ITEMS) throw new Error(`JSON 配置数组长度不能超过 ${MAX_ITEMS}`);
      for (const item of value) visit(item, depth + 1);
    } else if (isObject(value)) {
      for (const name of Object.keys(value)) {
        if (name.length < 1 || name.length > MAX_NAME_LENGTH) {
          throw new Error('JSON 配置字段名长度不合法');
        }
        length += name.length;
        visit(value[name]!, depth + 1);
      }
    }
  };
  visit(root, 0);
}
