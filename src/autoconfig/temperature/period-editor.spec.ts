/*
 * Runs the period editor against a schedule in a store, in both editions where they agree and one
 * by one where their policies differ. `openSchedule` supplies the editor and its surroundings, and
 * `told` turns the stored schedule into one line per period, which is compared with `LINES`.
 * `periods.open` and `periods.showAll` are called without `await`: while no settings are changed,
 * they reach no `await` of their own and are done when they return.
 */
import { describe, expect, test } from 'vitest';
import { openSchedule, told } from './testing/schedule';

/**
 * The two constants belong together: `LINES` is what `told` gives for `DAY`, so a change to one
 * needs the same change in the other.
 */
const DAY = { '06:00:00': [20, 28], '12:00:00': [25] };
const LINES = ['06:00:00, fan 6: 20 28', '12:00:00, fan 12: 25'];
/**
 * Puts a line before the one at `place`, counted from 0: 1 sets it between the two, and 2 after
 * both.
 */
const withLine = (place: number, line: string) => [
  ...LINES.slice(0, place),
  line,
  ...LINES.slice(place),
];
const EDITIONS = ['standard', 'pro'] as const;

describe.each(EDITIONS)('periods, %s edition', (edition) => {
  test.each([
    ['05:00:00', 0],
    ['08:00:00', 1],
    ['20:00:00', 2],
  ])(
    'one added at %s takes its place in the day and nothing of the others',
    async (time, place) => {
      const { store, periods } = openSchedule(edition, DAY);
      periods.newTime.set(time);
      await periods.add();
      expect(told(store)).toEqual(withLine(place, `${time}, fan none:`));
      // The prefix "rule.1.group.1." has 15 characters. This holds for the places tested, whose
      // period numbers have one digit.
      const keys = store.keys(`rule.1.group.${place + 1}.`).map((key) => key.slice(15));
      expect(keys.sort()).toEqual(['end', 'rule.size', 'start']);
    },
  );

  test('the first one begins a schedule', async () => {
    const { store, periods } = openSchedule(edition, {});
    periods.newTime.set('00:00:00');
    await periods.add();
    // With a single period the day ends where it starts, so `end` equals `start`.
    const keys = ['dev', 'groupsize', 'group.1.start', 'group.1.end', 'group.1.rule.size'];
    const values = keys.map((key) => store.get(`rule.1.${key}`));
    expect(values).toEqual(['1', '1', '00:00:00', '00:00:00', '0']);
  });

  test.each([
    [1, '07:30:00', 1, ', fan 6: 20 28'],
    [2, '05:00:00', 0, ', fan 12: 25'],
  ])('a copy of period %i at %s holds all that it holds', async (period, time, place, content) => {
    const { store, periods } = openSchedule(edition, DAY);
    periods.open(period);
    periods.newTime.set(time);
    await periods.copy();
    expect(told(store)).toEqual(withLine(place, time + content));
  });

  test('the selection stays on its period when others come before it', async () => {
    const { store, periods } = openSchedule(edition, DAY);
    periods.open(2);
    periods.showAll();
    periods.newTime.set('05:00:00');
    await periods.add();
    // The new period becomes number 1 and pushes the selected one from 2 to 3. Had the number
    // stayed at 2, the deletion below would hit 06:00:00.
    expect(periods.selectedStart()).toBe('12:00:00');
    await periods.delete();
    expect(told(store)).toEqual(['05:00:00, fan none:', LINES[0]]);
  });

  test('a deleted one leaves nothing, and period 2 is not period 12', async () => {
    // Twelve starts from 10:00:00 to 21:00:00, so that the numbers 2 and 12 both exist.
    const hours = Array.from({ length: 12 }, (_, hour) => String(hour + 10));
    const day = Object.fromEntries(hours.map((hour) => [`${hour}:00:00`, [Number(hour)]]));
    const { store, periods } = openSchedule(edition, day);
    const before = told(store);
    periods.open(2);
    await periods.delete();
    expect(told(store)).toEqual(before.filter((_, i) => i !== 1));
    // The later periods move up by one and eleven remain, so block 12 must be empty.
    expect(store.keys('rule.1.group.12.')).toEqual([]);
  });

  test('refusals change nothing and say why', async () => {
    const { store, said, periods } = openSchedule(edition, DAY);
    // The first three calls come before a period is opened, as each of them is to be refused for
    // the missing selection.
    await periods.copy();
    await periods.delete();
    periods.move();
    periods.newTime.set('12:00:00');
    await periods.add();
    periods.open(1);
    // Has to follow `open`, which sets `movedTime` back to the start of the opened period.
    periods.movedTime.set('12:00:00');
    periods.move();
    expect(said).toEqual([
      '请选择你要复制的时间',
      '请选择你要删除的时间',
      '未检查到选择数据，请选择所有时间，并选择目标时间，重新输入新时间',
      '这个时间档已经存在配置',
      '您修改的目标时间重复，请重新确定',
    ]);
    expect(told(store)).toEqual(LINES);
  });
});

// From 06:00:00 to 20:00:00, the pro edition sorts the period behind 12:00:00 and the selection
// follows it to 2; the standard edition leaves it at 1. `move` does not reset the rules, so the 23
// typed before it is still in the form.
test.each([
  ['pro', ['12:00:00, fan 12: 25', '20:00:00, fan 6: 20 28'], 2],
  ['standard', ['20:00:00, fan 6: 20 28', '12:00:00, fan 12: 25'], 1],
] as const)('a later start in the %s edition', (edition, lines, selected) => {
  const { store, periods, rules } = openSchedule(edition, DAY);
  periods.open(1);
  rules.change({ temperature: '23' });
  periods.movedTime.set('20:00:00');
  periods.move();
  expect(told(store)).toEqual(lines);
  expect(periods.selected()).toBe(selected);
  expect(periods.selectedStart()).toBe('20:00:00');
  expect(rules.form().temperature).toBe('23');
});

// The time is well formed but taken. The standard edition closes the dialog before it looks for
// duplicates, while pro keeps it open for another try.
test.each([
  ['pro', 'add'],
  ['standard', undefined],
] as const)('a refused time leaves the dialog of the %s edition: %s', async (edition, dialog) => {
  const { periods } = openSchedule(edition, DAY);
  periods.dialog.set('add');
  periods.newTime.set('12:00:00');
  await periods.add();
  expect(periods.dialog()).toBe(dialog);
});
