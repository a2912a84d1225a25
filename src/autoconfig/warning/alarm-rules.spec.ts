/*
 * Checks that a rule survives being written to a pro store and read back, which refusal each
 * edition gives, how stored times are cut to hours and minutes, and when a broken block is
 * reported.
 */
import { expect, it } from 'vitest';
import { filledStore } from '../store/testing/filled-store';
import { AlarmRule, blockFault, readRules, refusal, writeRule } from './alarm-rules';

const RULE: AlarmRule = {
  type: '0',
  level: '1',
  symbol: '0',
  start: '08:00',
  end: '09:00',
  value: '25.5',
};

// Types 0 and 1 are stored in tenths, so 25.5 becomes 255, while type 2 keeps 1200 as it is.
it.each([
  [RULE, '255'],
  [{ ...RULE, value: '-5' }, '-50'],
  [{ ...RULE, type: '1', value: '0.07' }, '0.7'],
  [{ ...RULE, type: '2', value: '1200' }, '1200'],
])('%j is stored with the threshold %s and reads back', (rule, stored) => {
  const store = filledStore('pro', '');
  store.edit((draft) => writeRule(draft, 'warn.1.', rule));
  expect(store.get('warn.1.value')).toBe(stored);
  expect(store.get('warn.1.end_time')).toBe('09:00:00');
  expect(readRules(store)).toEqual([rule]);
});

// The order of the checks counts too: the rule with '1^2' is also a duplicate, as thresholds are
// not compared, yet the value is refused first.
it.each([
  ['standard', 'add', {}, '添加的警告已存在！'],
  ['pro', 'add', { value: '26' }, '添加的警告已存在！'],
  ['pro', 'add', { level: '2' }, undefined],
  ['pro', 'add', { type: '' }, '请选择有效的警告类型！'],
  ['standard', 'add', { type: '' }, '请选择警告类型！'],
  ['standard', 'add', { value: '1^2' }, '请输入检测值！'],
  ['standard', 'add', { end: '08:00' }, '开始时间必须小于结束时间！'],
  ['standard', 'change', { end: '08:00' }, undefined],
  ['pro', 'change', { end: '08:00' }, '开始时间必须小于结束时间！'],
] as const)('%s: to %s a rule with %j answers %s', (edition, action, change, expected) => {
  expect(refusal(edition, action, { ...RULE, ...change }, [RULE])).toBe(expected);
});

// An hour needs two digits and must stay below 24; anything else reads as ''.
it.each([
  ['08:30:45', '08:30'],
  ['2026-02-14T08:30:00+08:00', '08:30'],
  ['8:30', ''],
  ['24:00', ''],
])('a stored time %s shows as %j', (stored, shown) => {
  const store = filledStore('pro', JSON.stringify({ warnings: [{ start_time: stored }] }));
  expect(readRules(store)[0]?.start).toBe(shown);
});

// Symbol and times are missing here and read as '', which only the pro edition reports.
it('does not edit a pro block that cannot be read whole', () => {
  const store = filledStore('pro', '{"warnings":[{"type":"0","level":"0"}]}');
  expect(blockFault('pro', readRules(store))).toBe('第 1 条警告规则字段不完整或格式错误');
  expect(blockFault('standard', readRules(store))).toBeUndefined();
});
