/*
 * Checks that a working list keeps each row tied to its stored item while rows are edited, moved,
 * added and removed. The tests read a list from a filled store, change the copy, write it back and
 * compare the store. They cover a list within a list, keys that count from 1 and from 0, and
 * settings that the reading code never looks at.
 */
import { expect, test } from 'vitest';
import { placeItem } from './list-items';
import { Block, ConfigDraft, ConfigReader } from './store/config-store';
import { filledStore } from './store/testing/filled-store';
import { WorkingList } from './working-list';

interface Segment {
  hour: string;
  rules: WorkingList<string>;
}

/**
 * Reads neither `owner` nor `a` and `b`, so these can survive only by travelling with their rows.
 */
const readSegments = (config: ConfigReader) =>
  WorkingList.read<Segment>(config, 'weatherillu.', (item) => ({
    hour: config.get(`${item}start_hour`) ?? '',
    rules: WorkingList.read(config, `${item}rule.`, (rule) => config.get(`${rule}lux`) ?? ''),
  }));

function writeSegments(draft: ConfigDraft, segments: WorkingList<Segment>): void {
  segments.write(draft, 'weatherillu.', (item, { hour, rules }) => {
    // The inner list is written within its outer item, after the outer rows have been arranged, so
    // the item's block already has its new number.
    draft.set(`${item}start_hour`, hour);
    rules.write(draft, `${item}rule.`, (rule, lux) => draft.set(`${rule}lux`, lux));
  });
}

test('what the app does not know travels with its row, also in lists inside', () => {
  const store = filledStore(
    'pro',
    JSON.stringify({
      weatherillu: [
        {
          start_hour: '12',
          owner: 'noon',
          rules: [
            { lux: '0', a: 1 },
            { lux: '5', b: 2 },
          ],
        },
        { start_hour: '18', owner: 'evening' },
      ],
    }),
  );
  const [noon] = readSegments(store).values;
  // The noon rules go from 0, 5 to 5, 0 and then get a 7. Sorting puts the new segment '06' before
  // '12' and '18'.
  let segments = readSegments(store)
    .replace(0, { ...noon!, rules: noon!.rules.move(0, 1).add('7') })
    .add({ hour: '06', rules: WorkingList.empty() })
    .sort((a, b) => a.hour.localeCompare(b.hour));
  const stored = () => JSON.parse(store.text()).weatherillu;

  store.edit((draft) => writeSegments(draft, segments));
  const evening = { start_hour: '18', owner: 'evening' };
  const rules = [{ lux: '5', b: 2 }, { lux: '0', a: 1 }, { lux: '7' }];
  expect(stored()).toMatchObject([
    { start_hour: '06' },
    { start_hour: '12', owner: 'noon', rules },
    evening,
  ]);

  // The first write left the segments at places 0, 1 and 2, while the rows of noon and evening
  // still know 0 and 1. Without asWritten on both levels, the second write would fetch the wrong
  // items.
  segments = segments.asWritten((segment) => ({ ...segment, rules: segment.rules.asWritten() }));
  store.edit((draft) => writeSegments(draft, segments.remove(0)));
  expect(stored()).toMatchObject([{ start_hour: '12', owner: 'noon', rules }, evening]);
});

test('a value that is there already is put in its place', () => {
  const store = filledStore('standard', 'hc.size=1^hc.1.size=2^hc.1.1=a^hc.1.2=b^');
  const list: Block = 'hc.1.';
  const levels = WorkingList.read(store, list, (_, level) => store.get(list + level) ?? '');
  // 'B' takes the place of 'b', 'c' goes to the end, and the move does nothing, as the last row
  // has no neighbour below.
  const changed = levels
    .add('B', (other) => other === 'b')
    .add('c')
    .move(2, 1);
  expect(changed.values).toEqual(['a', 'B', 'c']);
  store.edit((draft) =>
    changed.write(draft, list, (_, value, level) => draft.set(list + level, value)),
  );
  expect(store.text()).toBe('hc.1.1=a^hc.1.2=B^hc.1.3=c^hc.1.size=3^hc.size=1^');
});

// An undefined item stands for a new one, and an undefined position for the end. Moving item 0 to
// position 2 turns a, b, c into b, c, a.
test.each([
  [undefined, 0, ['', 'a', 'b', 'c']],
  [undefined, undefined, ['a', 'b', 'c', '']],
  [0, 2, ['b', 'c', 'a']],
  [2, 1, ['a', 'c', 'b']],
])('item %s placed at %s of a list that counts from 0', (item, position, names) => {
  const store = filledStore(
    'standard',
    'light.period.size=3^light.period.0.name=a^light.period.1.name=b^light.period.2.name=c^',
  );
  store.edit((draft) => void placeItem(draft, 'light.period.', item, position));
  expect(
    WorkingList.read(store, 'light.period.', (block) => store.get(`${block}name`) ?? '').values,
  ).toEqual(names);
});
