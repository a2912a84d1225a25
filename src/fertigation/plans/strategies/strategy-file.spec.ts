/*
 * Checks reading, changing and removing strategies in the numbered property file, where a
 * strategy's place is also its id. Most tests start from one small file with two strategies and
 * look at the result as settings or as text. Edits return a new file, so the tests can share that
 * start and compare against it.
 */
import { expect, test } from 'vitest';
import { readPropertyFile } from '@core/codec/property-file';
import {
  EMPTY_STRATEGY,
  StrategyEdit,
  boundElsewhere,
  closeGaps,
  hasDays,
  readStrategies,
  readStrategy,
  removeStrategy,
  startTimeOf,
  strategyOfGroup,
  withSlot,
  writeStrategy,
} from './strategy-file';

const GROUPS = [
  { id: '1', name: '东区' },
  { id: '7', name: '西区' },
];
/**
 * The first strategy runs on Monday and Sunday and has one slot; the second runs every 3 days and
 * has none. The keys note and version stand for settings that an edit must leave alone.
 */
const SCHEMA = readPropertyFile(
  [
    'schema.size=2^schema.1.id=1^schema.1.name=早灌^schema.1.bytime.week=1000001',
    'schema.1.bytime.series.size=1^schema.1.bytime.series.1.start_time=06:00:00',
    'schema.1.bytime.series.1.fertilizer.water_msec_before=5000',
    'schema.1.groups.size=1^schema.1.groups.1.id=1^schema.1.note=kept',
    'schema.2.id=2^schema.2.name=晚灌^schema.2.bytime.repeat_days=3',
    'schema.2.groups.size=1^schema.2.groups.1.id=7^version=4',
  ].join('^'),
);
const slotAt = (time: string) => readPropertyFile(`start_time=${time}`);

test('a strategy is found by its group and read with days, slots and groups', () => {
  expect(strategyOfGroup(SCHEMA, '7')).toBe(2);
  // Ids are compared whole: 70 must not match group 7.
  expect(strategyOfGroup(SCHEMA, '70')).toBeUndefined();
  const early = readStrategy(SCHEMA, 1, GROUPS);
  expect(early).toMatchObject({ schema_name: '早灌', cbx_break_days: false });
  expect(early.week_checkbox).toEqual([true, false, false, false, false, false, true]);
  expect(early.groupButton).toEqual([GROUPS[0]]);
  expect(readStrategy(SCHEMA, 2, GROUPS)).toMatchObject({ cbx_break_days: true, break_days: '3' });
});

test('a saved strategy takes the place of its name and leaves all else as it was', () => {
  const early = readStrategy(SCHEMA, 1, GROUPS);
  // The new slot starts earlier than the present one, which moves from number 1 to number 2.
  const slots = withSlot(early.grid_schema_series_data, slotAt('05:00:00'));
  const saved = SCHEMA.edit((draft) =>
    writeStrategy(draft, { ...early, grid_schema_series_data: slots }),
  );
  expect(saved.block('schema.2.').toText()).toBe(SCHEMA.block('schema.2.').toText());
  expect([saved.get('version'), saved.get('schema.1.note')]).toEqual(['4', 'kept']);
  // The setting has to move along with its slot, and the new slot at number 1 must not inherit
  // what stood there before.
  expect(saved.get('schema.1.bytime.series.2.fertilizer.water_msec_before')).toBe('5000');
  expect(saved.get('schema.1.bytime.series.1.fertilizer.water_msec_before')).toBeUndefined();
});

test('a strategy with a new name is added behind the others', () => {
  // Follows group 1, which the first strategy already waters, so boundElsewhere has a conflict to
  // report.
  const added: StrategyEdit = { ...EMPTY_STRATEGY, schema_name: '午灌', groupButton: [GROUPS[0]!] };
  const saved = SCHEMA.edit((draft) => writeStrategy(draft, added));
  expect(readStrategies(saved).map(({ id, name }) => id + name)).toEqual([
    '1早灌',
    '2晚灌',
    '3午灌',
  ]);
  expect(saved.get('schema.3.bytime.week')).toBe('0000000');
  expect(boundElsewhere(SCHEMA, added)).toEqual({ group: '东区', strategy: '早灌' });
  // A strategy is no conflict with itself: its own place is skipped.
  expect(boundElsewhere(SCHEMA, readStrategy(SCHEMA, 1, GROUPS))).toBeUndefined();
});

test('later strategies move up with their content; those without a name are dropped', () => {
  // Strategy 2 becomes number 1, and both its id and its group have to follow.
  const removed = SCHEMA.edit((draft) => removeStrategy(draft, 1));
  expect(readStrategies(removed)).toEqual([{ id: '1', name: '晚灌' }]);
  expect(strategyOfGroup(removed, '7')).toBe(1);
  // Three are counted but only the second has a name. The first and third go, so the second ends
  // as number 1 with id 1.
  const gaps = readPropertyFile('schema.size=3^schema.2.name=a^schema.2.id=2^x=1');
  const closed = gaps.edit(closeGaps);
  expect(closed.toText()).toBe('schema.size=1^x=1^schema.1.name=a^schema.1.id=1');
});

test('slots stand in the order of the day, one for each start time', () => {
  // The second 07:30 replaces the first, so four slots leave three.
  const slots = ['07:30:00', '05:15:00', '06:00:00', '07:30:00'].reduce(
    (all, time) => withSlot(all, slotAt(time)),
    EMPTY_STRATEGY.grid_schema_series_data,
  );
  expect(slots.map(startTimeOf)).toEqual(['05:15:00', '06:00:00', '07:30:00']);
});

// The interval counts only while cbx_break_days is on and has to be a whole number above 0. The
// text '3^a' also holds the sign that separates settings in the file.
test.each([
  [{}, false],
  [{ break_days: '3' }, false],
  [{ cbx_break_days: true, break_days: '3' }, true],
  [{ cbx_break_days: true, break_days: '0' }, false],
  [{ cbx_break_days: true, break_days: '3^a' }, false],
  [{ week_checkbox: [true] }, true],
])('a strategy with %j has days: %s', (days, expected) => {
  expect(hasDays({ ...EMPTY_STRATEGY, ...days })).toBe(expected);
});
