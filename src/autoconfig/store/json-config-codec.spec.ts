/*
 * Exercises parse and stringify from both ends: tables pin which flat key each document member
 * becomes, which documents are refused and where keys are written back. A closing property test
 * draws documents from the key tree itself and runs them through parse, stringify and parse again.
 * It checks that no scalar is lost on the way and that a second write changes nothing.
 */
import { describe, expect, it } from 'vitest';
import { KeyNode, ROOT } from './config-keys';
import { parse, stringify } from './json-config-codec';
import { Json, JsonObject, emptyObject } from './json-tree';
import { controllerFiles } from '../../../simulator/samples/controller-files';

const read = (document: unknown) => parse(JSON.stringify(document));
const entriesOf = (document: unknown) => Object.fromEntries(read(document).entries);
const write = (entries: Record<string, string>) => stringify(new Map(Object.entries(entries)));
const rewrite = (text: string) => {
  const { entries, unknown } = parse(text);
  return stringify(entries, unknown);
};

describe('reading a document', () => {
  it('gives the keys and values that the standard edition uses for the same settings', () => {
    // Strips a closing `#$` or `#$^`, which belongs neither to the JSON nor to the last property.
    const file = (edition: 'standard' | 'pro', name: string) =>
      new Map(controllerFiles(edition, ['1'])).get(name)!.replace(/#\$\^?$/, '');
    const { entries, unknown } = parse(file('pro', 'config/auto/1.json'));
    const standard = file('standard', 'config/auto/1.properties').split('^').filter(Boolean);
    expect([...entries].map(([key, text]) => `${key}=${text}`).sort()).toEqual(standard.sort());
    expect(unknown).toBeUndefined();
  });

  it.each([
    [
      'numbers and flags',
      { version: 3, light: { min_light: 2.5 } },
      { version: '3', 'light.min_light': '2.5' },
    ],
    [
      'a net condition in both forms',
      { triggerjobs: [{ side_as_if: '1', innet_as_if: { enabled: true, value: 5 } }] },
      {
        'triggerjob.size': '1',
        'triggerjob.1.side_as_if': '1',
        'triggerjob.1.innet_as_if': 'true',
        'triggerjob.1.innet_as_if.value': '5',
      },
    ],
    [
      'flat keys, with the length that their list needs',
      { $legacy: { 'old.key': 'NaN', 'warn.2.type': '0' } },
      { 'old.key': 'NaN', 'warn.size': '2', 'warn.2.type': '0' },
    ],
  ])('takes %s', (_, document, entries) => {
    expect(entriesOf(document)).toEqual(entries);
  });

  // toThrow looks for the message as a part of the error text, so the last row can start in the
  // middle. The row of 101 arrays keeps each array at 1000 items and fails on the total, above
  // 100,000 nodes. In the last row `warn.2.type` needs two items, so the rewriting inside parse
  // meets an array of 2 against a declared 1.
  it.each<[string, unknown]>([
    ['JSON 配置的根节点必须是对象', []],
    ['JSON 配置的根节点必须是对象', null],
    ['JSON 配置数组长度不能超过 1000', { x: Array(1001).fill(0) }],
    ['JSON 配置字段名长度不合法', { '': 1 }],
    ['JSON 配置字段名长度不合法', { ['x'.repeat(257)]: 1 }],
    ['JSON 配置嵌套层级超过允许的最大值', nested(65)],
    ['JSON 配置节点数量超过允许的最大值', { a: Array(101).fill(Array(1000).fill(0)) }],
    ['JSON 配置项“$legacy”必须是对象', { $legacy: 'x' }],
    ['JSON 配置项“$legacy.a”必须使用字符串值', { $legacy: { a: 1 } }],
    ['JSON 配置项“weather”必须是对象', { weather: [] }],
    ['JSON 配置项“weather.thresholds”必须是数组', { weather: { thresholds: {} } }],
    ['JSON 配置项“warnings”必须是数组', { warnings: {} }],
    ['JSON 配置项“hc.0.controls”必须是数组', { hc: [{ controls: 'x' }] }],
    ['JSON 配置项“x.curve”必须是数组', { x: { curve: '1' } }],
    ['JSON 配置项“warnings.0.type”必须是标量值', { warnings: [{ type: {} }] }],
    ['JSON 配置项“templatCompany.0”必须是标量值', { templatCompany: [{}] }],
    ['JSON 配置项“warnings.0.type”不能使用 null', { warnings: [{ type: null }] }],
    ['JSON 配置项“version”不能使用无效值“ nan ”', { version: ' nan ' }],
    ['JSON 配置字段重复映射到“version”', { version: '1', $legacy: { version: '2' } }],
    ['JSON 配置字段重复映射到“warn.size”', { warnings: [], warn: [] }],
    ['声明为 1，但索引字段至少需要 2', { $legacy: { 'warn.size': '1', 'warn.2.type': '0' } }],
  ])('refuses with %s', (message, document) => {
    expect(() => read(document)).toThrow(message);
  });

  it('accepts the limits themselves', () => {
    // nested(64) puts its string at depth 64, counting the root as 0, and the check refuses depths
    // above 64; nested(65) in the table above is the first to fail.
    for (const document of [nested(64), { ['x'.repeat(256)]: Array(1000).fill(0) }]) {
      expect(() => read(document)).not.toThrow();
    }
    // The text around the filler takes 8 characters, 6 before it and 2 after it, so the whole text
    // has exactly the given length; 2097152 is 2 × 1024 × 1024.
    const filler = (length: number) => `{"x":"${'a'.repeat(length - 8)}"}`;
    expect(() => parse(filler(2097152))).not.toThrow();
    expect(() => parse(filler(2097153))).toThrow('JSON 配置文件超过允许的最大长度');
  });
});

describe('writing a document', () => {
  it('puts each setting in its place, members in order', () => {
    const text = write({
      'dir.10': '1',
      'dir.2': '0',
      'triggerjob.1.side_as_if.value': '5',
      'triggerjob.1.side_as_if': '1',
      'weatherlight.time': '1',
      'weatherlight.1.lux': '800',
      weatherlight: '1',
      version: '3',
      'hc.1.3': 'ZZ',
      'templatCompany.1': 'b',
      'old.key': 'x',
    });
    // Parsing and writing again removes the indentation but keeps the member order. In `dir`, `2`
    // comes before `10` because JavaScript lists integer-like names in ascending order. `hc.1.3`
    // is the third control, so two empty texts fill the positions before it.
    expect(JSON.stringify(JSON.parse(text))).toBe(
      '{"version":"3","weatherlight":"1","dir":{"2":"0","10":"1"},' +
        '"hc":[{"controls":["","","ZZ"]}],"templatCompany":["","b"],' +
        '"triggerjobs":[{"side_as_if":{"enabled":"1","value":"5"}}],' +
        '"weather":{"thresholds":[{"lux":"800"}],"time":"1"},"$legacy":{"old.key":"x"}}',
    );
    expect(text.startsWith('{\n  "version": "3",\n')).toBe(true);
  });

  it('orders the members of every item alike', () => {
    // Both `type` keys share the form `warn.0.type`, which sorts after `warn.0.level`; so the
    // second item gets `level` first although its `type` was given earlier.
    const text = write({ 'warn.1.type': '0', 'warn.2.type': '1', 'warn.2.level': '2' });
    expect(JSON.stringify(JSON.parse(text))).toBe(
      '{"warnings":[{"type":"0"},{"level":"2","type":"1"}]}',
    );
  });

  it('refuses an item beyond the declared length', () => {
    // The length 3 lays out three items, then `rule.4.dev` extends the array to four, and the
    // check after all values are placed sees 4 > 3.
    expect(() => write({ size: '3', 'rule.4.dev': '4' })).toThrow(
      '配置计数字段“size”声明为 3，但索引字段至少需要 4',
    );
  });

  it('keeps what it does not know where it stood', () => {
    const text =
      '{"__proto__":{"a":1},"warnings":[{"x":"1","type":"0"}],"rules":[{"dev":"1"},{"odd":null}],"toString":[]}';
    expect(JSON.stringify(JSON.parse(rewrite(text)))).toBe(text);
  });
});

it('reads, writes and reads the same, whatever the document holds', () => {
  // A fixed seed draws the same 300 documents in each run, so a failure can be repeated; the text
  // given to expect shows the document that failed.
  const random = randomFrom(20260214);
  for (let run = 0; run < 300; run++) {
    const text = JSON.stringify(randomDocument(random));
    const first = parse(text);
    const written = stringify(first.entries, first.unknown);
    const second = parse(written);
    expect([...second.entries].sort(), text).toEqual([...first.entries].sort());
    expect(stringify(second.entries, second.unknown), text).toBe(written);
    // Places may differ, since a scalar can come back as an `enabled` member, so this compares how
    // often each value occurs. A lost or padded value would change a count.
    expect(leaves(JSON.parse(written) as Json), text).toEqual(leaves(JSON.parse(text) as Json));
  }
});

function nested(depth: number): unknown {
  return depth === 0 ? 'x' : { x: nested(depth - 1) };
}

function randomFrom(seed: number): () => number {
  return () => {
    // The remainder keeps the seed below 2 ** 31, so the quotient lies from 0 up to but not
    // including 1, as the index calculations below need.
    seed = (seed * 1103515245 + 12345) % 2 ** 31;
    return seed / 2 ** 31;
  };
}

const ODD: readonly Json[] = ['', 'x^"\n', 0, -2.5, true, null, [], {}, [1, null, { a: [] }]];

/** A document drawn from the vocabulary, with members in it that nobody knows. */
function randomDocument(random: () => number): JsonObject {
  const some = (chance: number) => random() < chance;
  const text = () => ['0', '', '1#风机', '10ZZ000Z0ZZ0000', 12.5, false][Math.floor(random() * 6)]!;

  function value(node: KeyNode): Json {
    if (node.ownMember) return some(0.5) ? text() : { enabled: text(), value: text() };
    if (node.text && !node.member) return text();
    const { items } = node;
    const filled = () => Array.from({ length: Math.floor(random() * 4) }, (_, i) => item(i));
    const item = (position: number) => {
      const at = items!.at(position + items!.first);
      return at ? value(at) : members(new Map());
    };
    if (items?.named) return { '2': text(), '11': text() };
    if (items && !node.fields) return filled();
    const object = members(node.fields!);
    if (items?.member && some(0.7)) object[items.member] = filled();
    return object;
  }

  function members(fields: ReadonlyMap<string, KeyNode>): JsonObject {
    const object = emptyObject();
    for (const [segment, node] of fields) {
      if (some(0.6)) object[node.member ?? segment] = value(node);
    }
    // On an ordinary object, assigning `__proto__` would set the prototype and the member would be
    // missing from the text; emptyObject avoids this. `a.b` tries a name that looks like a flat
    // key.
    for (const name of ['__proto__', 'new-setting', 'a.b']) {
      if (some(0.1)) object[name] = ODD[Math.floor(random() * ODD.length)]!;
    }
    return object;
  }

  const root = members(ROOT.fields!);
  if (some(0.5)) root['weatherlight'] = text();
  if (some(0.3)) root['$legacy'] = { 'rule.2.dev': '2', 'old.key': 'x' };
  return root;
}

/** How often each text, number and so on stands in a document, in the form in which it is written. */
function leaves(node: Json): Record<string, number> {
  const counts: Record<string, number> = {};
  const visit = (value: Json): void => {
    // null is counted here too, since typeof gives `object` for it. Numbers are counted as their
    // text, because 12.5 can be written back as "12.5"; empty arrays and objects add nothing.
    if (typeof value === 'object' && value !== null) Object.values(value).forEach(visit);
    else counts[String(value)] = (counts[String(value)] ?? 0) + 1;
  };
  visit(node);
  return counts;
}
