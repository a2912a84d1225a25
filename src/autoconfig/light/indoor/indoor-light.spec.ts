/*
 * Checks the rules and settings for indoor light in both editions, without rendering a page. A
 * helper fills a store with rules, builds the rule editor on top of it and hands back the messages
 * said and a short view of what is stored, so that a test drives the editor and then compares
 * both. The tests of the settings call the functions for checking, writing and reading directly.
 * Where the policies of the editions differ, the expected values do too.
 */
import { runInInjectionContext } from '@angular/core';
import { describe, expect, test } from 'vitest';
import { ConfigStore } from '../../store/config-store';
import { filledStore } from '../../store/testing/filled-store';
import { pageInjector } from '../../store/testing/page-injector';
import { damagedRule, lightRuleEditor } from './light-rules';
import { LightSettings, readSettings, settingsFault, writeSettings } from './light-settings';
import { POLICIES } from './policies';

type Edition = ConfigStore['edition'];

/** A house whose rules start at the given times; each is told from the others by its upper bound. */
function open(edition: Edition, starts: readonly string[], more: Record<string, string> = {}) {
  const store = filledStore(edition, '');
  store.edit((draft) => {
    // The rules live in block 3, so the size is set to reach past it, while `groupsize` tells how
    // many rules there are.
    draft.set('size', 4);
    draft.set('rule.3.groupsize', starts.length);
    starts.forEach((start, i) => {
      const item = `rule.3.group.${i + 1}.`;
      // An empty start leaves the key unset, which gives a rule without a start time.
      if (start) draft.set(`${item}start`, `${start}:00`);
      draft.set(`${item}end`, '00:00:00');
      draft.set(`${item}start_lux`, '0');
      draft.set(`${item}end_lux`, (i + 1) * 1000);
      draft.set(`${item}error_lux`, '500');
      draft.set(`${item}delay`, '60');
    });
    // Comes last, so that a test can damage a key that was filled in above.
    for (const [key, value] of Object.entries(more)) draft.set(key, value);
  });
  const said: string[] = [];
  // The editor calls `inject` while it is built, so it needs an injection context.
  const editor = runInInjectionContext(pageInjector(store, said), lightRuleEditor);
  // Reads the store anew at each call and in stored order, so it shows moves that the editor's own
  // rows would hide.
  const stored = () =>
    Array.from({ length: store.count('rule.3.group.') }, (_, i) => {
      const item = `rule.3.group.${i + 1}.`;
      return `${store.get(`${item}start`) ?? ''} ${store.get(`${item}end_lux`)}`;
    });
  return { store, said, editor, stored };
}

const NOON = { startTime: '12:00', sunMin: '0', sunMax: '9000', returnValue: '500', delay: '30' };

describe.each<Edition>(['standard', 'pro'])('rules by indoor light, %s edition', (edition) => {
  test('a change lands on the chosen rule, whatever the stored order', async () => {
    // Stored as 18:00, 06:00, 09:00 but shown by start, so entry 1 is the second stored rule, the
    // one with 2000. Modifying it also writes the shown order back to the store.
    const { editor, stored } = open(edition, ['18:00', '06:00', '09:00']);
    expect(editor.rows().map(({ columns }) => columns[0])).toEqual(['06:00', '09:00', '18:00']);
    editor.open(1);
    editor.change({ sunMax: '7000' });
    editor.modify();
    expect(stored()).toEqual(['06:00:00 7000', '09:00:00 3000', '18:00:00 1000']);
    // Entry 2 is now the rule of 09:00 with 3000.
    editor.open(2);
    await editor.delete();
    expect(stored()).toEqual(['06:00:00 7000', '18:00:00 1000']);
    editor.change(NOON);
    editor.add();
    expect(stored()).toEqual(['06:00:00 7000', '12:00:00 9000', '18:00:00 1000']);
  });

  test('a damaged rule shows what it has, and stays when others are added', () => {
    const { editor, stored } = open(edition, ['18:00', ''], { 'rule.3.group.2.delay': 'x' });
    // The missing start and the delay `x` both read as empty, while the other columns survive. An
    // empty start sorts before any time, so this rule comes first although it was stored second.
    expect(editor.rows()[0]?.columns).toEqual(['', '0-2000', '500', '']);
    editor.change(NOON);
    editor.add();
    expect(stored()).toEqual([' 2000', '12:00:00 9000', '18:00:00 1000']);
  });

  test.each([
    [{ sunMin: '' }, '必须输入最小光照值'],
    [{ sunMax: '0' }, '最小光照值必须小于最大光照值'],
    [{ returnValue: '1e3' }, '必须输入光照回撤值'],
    [{ delay: '' }, '必须输入延时值'],
    [{ startTime: '06:00' }, '添加的规则时间已存在！'],
  ])('refuses to add %j', (part, text) => {
    // Only the last case clashes with the stored 06:00; the others keep 12:00 and fail on one
    // field. Equal bounds of 0 and 0 are refused, and `1e3` does not count as a number.
    const { editor, said, stored } = open(edition, ['06:00']);
    editor.change({ ...NOON, ...part });
    editor.add();
    expect(said).toEqual([text]);
    expect(stored()).toEqual(['06:00:00 1000']);
  });
});

test('pro: a changed rule moves to its time and is no longer chosen', () => {
  const { editor, said, stored } = open('pro', ['06:00', '12:00']);
  editor.open(1);
  editor.change({ startTime: '12:00' });
  editor.modify();
  // 13:00 is free, but -1 is refused. One other rule, at 12:00, starts earlier, so the message
  // names place 2.
  editor.change({ startTime: '13:00', delay: '-1' });
  editor.modify();
  editor.change({ delay: '1' });
  editor.modify();
  // The change before this one dropped the choice, so there is nothing left to modify.
  editor.modify();
  expect(said).toEqual([
    '该规则时间已存在！',
    '第 2 条光照规则字段不完整或格式错误',
    '修改完成！',
    '请选择要修改的配置项',
  ]);
  expect(stored()).toEqual(['12:00:00 2000', '13:00:00 1000']);
});

test('standard: a changed rule stays in its place, chosen, even at the time of another', async () => {
  const { editor, said, stored } = open('standard', ['06:00', '12:00']);
  editor.open(1);
  editor.change({ startTime: '12:00', delay: '-1' });
  editor.modify();
  // The edition neither sorts after a change nor refuses the shared time or the delay of -1.
  expect(stored()).toEqual(['12:00:00 1000', '12:00:00 2000']);
  expect(editor.selected()).toBe(1);
  // The rule is still chosen, yet the form is back at the start that the policy gives an empty
  // one.
  expect(editor.form().startTime).toBe('00:00');
  await editor.delete();
  expect(stored()).toEqual(['12:00:00 2000']);
  expect(said).toEqual(['修改完成！', '删除完成！']);
});

test('names the first damaged rule', () => {
  // An empty lux setting reads as 0 and is no damage, so rule 3 is named and not rule 2.
  const keys = { 'rule.3.group.2.start_lux': '', 'rule.3.group.3.delay': 'x' };
  expect(damagedRule(open('pro', ['06:00', '07:00', '08:00'], keys).store)).toBe(
    '第 3 条光照规则字段不完整或格式错误',
  );
  // 25:00 is no time of day and reads as a missing start.
  expect(damagedRule(open('pro', ['06:00', '25:00']).store)).toBe(
    '第 2 条光照规则缺少有效开始时间',
  );
});

const SETTINGS: LightSettings = {
  startLight: true,
  inNet: true,
  outNet: false,
  rainSnow: true,
  firstSun: '25.5',
  endSun: '99',
  maxWind: '3.5',
  returnWind: '0',
  netName: '1',
};

// A case changes a few fields of the valid settings above and gives the number of stored rules.
// Equal limits are faults, as in 25.5 to 25.5, and 99.5 is just past the range. The last two cases
// differ only in the edition: pro refuses -2, standard takes it.
test.each<[Edition, Partial<LightSettings>, number, string | undefined]>([
  ['pro', {}, 1, undefined],
  ['pro', {}, 0, '请添加规则！'],
  ['standard', { startLight: false, firstSun: '' }, 0, undefined],
  ['standard', { startLight: false, maxWind: '8,5' }, 0, '请输入最大风速'],
  ['standard', { firstSun: '' }, 1, '必须输入最小温度值'],
  ['pro', { endSun: '99.5' }, 1, '请输入正确的温度范围：0 - 99之间'],
  ['pro', { endSun: '25.5' }, 1, '最小温度值必须小于最大温度值'],
  ['pro', { returnWind: '3.5' }, 1, '风速回撤值必须小于最大风速值'],
  ['pro', { returnWind: '-2' }, 1, '风速和回撤风速不能小于 0'],
  ['standard', { returnWind: '-2' }, 1, undefined],
])('%s: settings with %j and %i rules: %s', (edition, part, rules, fault) => {
  expect(settingsFault({ ...SETTINGS, ...part }, rules, POLICIES[edition])).toBe(fault);
});

test.each<Edition>(['standard', 'pro'])('settings read back as they were stored, %s', (edition) => {
  const store = filledStore(edition, '');
  store.edit((draft) => writeSettings(draft, SETTINGS, POLICIES[edition]));
  // 25.5 is stored in tenths as 255.
  expect(store.get('rule.3.start_temp')).toBe('255');
  expect(readSettings(store)).toEqual(SETTINGS);

  const off = { ...SETTINGS, startLight: false, firstSun: '' };
  store.edit((draft) => writeSettings(draft, off, POLICIES[edition]));
  expect(store.get('rule.3.light_enable')).toBe('0');
  // With the light off, pro writes little more than the switch and the old 255 stays; standard
  // writes the empty field as 0.
  expect(store.get('rule.3.start_temp')).toBe(edition === 'pro' ? '255' : '0');
});
