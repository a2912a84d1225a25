/*
 * Runs the pro edition through its store, from a stored document to the text after an edit, to
 * check what happens to members outside the known keys. `after` makes this round trip for one
 * change. The remaining tests cover refused edits, a stored text that cannot be read and the
 * growth of running time with size.
 */
import { describe, expect, it } from 'vitest';
import { ConfigDraft } from './config-store';
import { ZONE, emptyStore, filledStore } from './testing/filled-store';

const ALARMS = {
  warnings: [
    { type: '0', odd: 'a' },
    { type: '1', odd: 'b' },
    { type: '2', odd: 'c' },
  ],
};

function after(document: unknown, change: (draft: ConfigDraft) => void): unknown {
  const store = filledStore('pro', JSON.stringify(document));
  store.edit(change);
  return JSON.parse(store.text());
}

describe('what the app does not know of a list item', () => {
  it.each<[string, (draft: ConfigDraft) => void, string[]]>([
    ['moves with it', (draft) => draft.arrange('warn.', [3, 1]), ['2c', '0a']],
    ['is copied with it', (draft) => draft.copyBlock('warn.3.', 'warn.1.'), ['2c', '1b', '2c']],
    ['goes with it', (draft) => draft.arrange('warn.', [undefined, 2]), ['--', '1b']],
    [
      'does not come back with a new item',
      (draft) => {
        // Shrinking to 1 discards the unknown part of item 2, so growing again gives a bare item:
        // the result is `5-`, not `5b`.
        draft.set('warn.size', 1);
        draft.set('warn.size', 2);
        draft.set('warn.2.type', '5');
      },
      ['0a', '5-'],
    ],
  ])('%s', (_, change, expected) => {
    const { warnings } = after(ALARMS, change) as { warnings: { type?: string; odd?: string }[] };
    // Joins both members into one word, with `-` for a missing one: `2c` is the former third item,
    // `--` a new one that has neither.
    expect(warnings.map(({ type = '-', odd = '-' }) => type + odd)).toEqual(expected);
  });

  it('does not keep a removed list alive', () => {
    // The leftover `odd` members would bring `warnings` back into the text, so they have to go
    // with the length.
    expect(after(ALARMS, (draft) => draft.removeBlock('warn.'))).toEqual({});
  });

  it('stays in a group that is written anew', () => {
    const ventilation = { odd: 'a', temperature: { deadbandC: '1', curtains: [{ odd: 'b' }] } };
    const document = { rules: [{ group: [{ ventilation }] }] };
    const block = 'rule.1.group.1.ventilation.';
    const rewritten = after(document, (draft) => {
      // The last segment `ventilation` is no item number, so just the known settings go:
      // `deadbandC` disappears and both `odd` members stay. Setting the size again keeps the
      // curtain list from being dropped when the text is written.
      draft.removeBlock(block);
      draft.set(`${block}temperature.curtains.size`, 1);
      draft.set(`${block}temperature.curtains.1.curtainId`, 3);
    });
    const curtains = [{ odd: 'b', curtainId: '3' }];
    expect(rewritten).toEqual({
      rules: [{ group: [{ ventilation: { odd: 'a', temperature: { curtains } } }] }],
    });
  });
});

it('refuses keys outside the vocabulary and items beyond a list, and keeps all as it was', () => {
  // The count `size` belongs to the rules, so this document has three of them and `rule.4.dev`
  // lies one beyond.
  const store = filledStore('pro', '{"size":"3"}');
  const text = store.text();
  expect(() => store.edit((draft) => draft.set('rule.2.dev', 2))).toThrow(
    'JSON 配置键“rule.2.dev”不受支持',
  );
  expect(() => store.edit((draft) => draft.set('rule.4.dev', 4))).toThrow('至少需要 4');
  expect(() => store.edit((draft) => draft.set('warn.size', 1001))).toThrow('0 到 1000 之间的整数');
  expect(store.text()).toBe(text);
});

it('drops a stored text that cannot be read, and says so', () => {
  const key = 'auto_config_json_v1:a%20b:S%2F1:3';
  sessionStorage.setItem(key, '{"version":null}');
  const store = emptyStore('pro');
  const device = { ...ZONE, usercode: 'a b', series: 'S/1', serial: '3' };
  expect(() => store.activate(device)).toThrow('“version”不能使用 null');
  expect(store.isLoaded()).toBe(false);
  expect(sessionStorage.getItem(key)).toBeNull();
  expect(() => store.activate({ ...device, usercode: ' ' })).toThrow('缺少设备会话');
});

it('takes no more than its share of time for a large configuration', () => {
  const rule = {
    dev: '10ZZ000Z0ZZ0000ZZZ0000000ZZZ0000',
    value: '255',
    cancelvalue: '10',
    odd: '1',
  };
  // 100 periods of 115 rules make 11,500 rules of 5 nodes each, about 58,000 nodes with the
  // periods, which stays below the limit of 100,000.
  const period = { start: '06:00:00', rules: Array(115).fill(rule) };
  const config = (periods: number) =>
    JSON.stringify({ rules: [{ group: Array(periods).fill(period) }] }, null, 2);
  const duration = (text: string) => {
    const start = performance.now();
    filledStore('pro', text).edit((draft) => draft.set('version', 2));
    return performance.now() - start;
  };
  const small = config(10);
  const large = config(100);
  expect(large.length).toBeGreaterThan(1_800_000);
  // The best of several runs, side by side: a busy machine slows both. Work that grows by the square
  // would take a hundred times as long.
  const runs = Array.from({ length: 4 }, () => [duration(small), duration(large)] as const);
  const best = (size: 0 | 1) => Math.min(...runs.map((run) => run[size]));
  // Ten times the input should take about ten times as long; 40 lies between that and the 100 of
  // quadratic work.
  expect(best(1) / best(0)).toBeLessThan(40);
});
