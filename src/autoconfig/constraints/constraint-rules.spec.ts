/*
 * Runs the rule editors for weather and device constraints against a filled store and compares
 * what is stored with what the user is told. A test sets flat keys, types through `change`, then
 * adds, modifies or deletes. The first group runs in both editions and holds what they share; the
 * last one holds the cases in which they differ. Messages are collected in order, so an expected
 * list with one message also proves that no other was shown.
 */
import { runInInjectionContext } from '@angular/core';
import { describe, expect, test } from 'vitest';
import { EMPTY_SWITCH_CODE, withOrder } from '@core/outputs/device-switch-code';
import { outputOf } from '@core/outputs/outputs';
import { PositionCode } from '@core/outputs/position-code';
import { RuleEditor } from '../rule-editor';
import { ConfigStore } from '../store/config-store';
import { ZONE, filledStore } from '../store/testing/filled-store';
import { pageInjector } from '../store/testing/page-injector';
import { constraintRules } from './constraint-rules';
import { deviceConstraints } from './device-constraints';
import { weatherConstraints } from './weather-constraints';

type Edition = ConfigStore['edition'];

/** A page for zone 1 with the given keys; `said` notes what the user is told and confirms every question. */
function open(edition: Edition, keys: Record<string, string | number> = {}) {
  const store = filledStore(edition, '');
  // Setting keys through the draft spares the tests a separate text notation for each edition.
  store.edit((draft) => Object.entries(keys).forEach(([key, value]) => draft.set(key, value)));
  const said: string[] = [];
  const injector = pageInjector(store, said);
  // `inject` works only while this callback runs, so the editors are created inside it. Both share
  // one store and one list of messages.
  return runInInjectionContext(injector, () => ({
    // Destroying the injector stands for leaving the page.
    leave: () => injector.destroy(),
    store,
    said,
    weather: new RuleEditor(constraintRules(weatherConstraints)),
    device: new RuleEditor(constraintRules(deviceConstraints)),
  }));
}

/**
 * Sets the orders of `sky` and `innet` and leaves the rest of the code empty. In the cases below,
 * "9" keeps within the 90% limit, "A" exceeds it but keeps within 100%, and "Z" leaves the output
 * alone.
 */
function opened(sky: PositionCode, innet: PositionCode): string {
  return withOrder(withOrder(EMPTY_SWITCH_CODE, outputOf('sky'), sky), outputOf('innet'), innet);
}

/**
 * `restrain_state` is one more than the stored `cond`, so 2 is stored as 1. Speeds are stored in
 * tenths: 12.5 becomes 125 and 8 becomes 80.
 */
const WIND = { restrain_state: '2', wind_speed_max: '12.5', retrun_wind_speed: '8' };
/**
 * 25 lies above the limit of 20 from which the positions of roof and net are checked. Exactly 20
 * is still light rain and passes with an empty code.
 */
const RAIN = { restrain_state: '3', rainfall_max: '25' };
/**
 * Direction 1 brings the check of roof and net with it. Direction 0 is stored with an empty code,
 * so its case shows that the check does not spread to the neighbouring direction.
 */
const NORTH_EAST = {
  restrain_state: '4',
  wind_direction_and_speed_max: '5',
  wind_direction_and_speed_return: '0',
  wind_direction: '1',
};

describe.each<Edition>(['standard', 'pro'])('constraints, %s edition', (edition) => {
  // The first case also types a wind speed, which must not reach the store because rain or snow
  // has no use for it.
  test.each([
    ['rain or snow', { restrain_state: '1', wind_speed_max: '9' }, { cond: '0' }],
    ['wind', WIND, { cond: '1', max_value: '125', min_value: '80' }],
    ['light rain', { ...RAIN, rainfall_max: '20' }, { cond: '2', max_value: '200' }],
    ['heavy rain', { ...RAIN, code: opened('9', 'A') }, { cond: '2', max_value: '250' }],
    [
      'wind from north-east',
      { ...NORTH_EAST, code: opened('0', '0') },
      { cond: '3', max_value: '50', min_value: '0', wind_direction: '1' },
    ],
    [
      'wind from north-north-east',
      { ...NORTH_EAST, wind_direction: '0' },
      { cond: '3', max_value: '50', min_value: '0', wind_direction: '0' },
    ],
  ])('%s is stored with the keys of its condition alone', (_, edit, keys) => {
    const { weather, store, said } = open(edition);
    weather.change(edit);
    weather.add();
    expect(said).toEqual(['添加成功']);
    // The prefix "constraint.ws.1." is 16 characters long; cutting it off leaves the bare key
    // names.
    const stored = store.keys('constraint.ws.1.').map((key) => [key.slice(16), store.get(key)]);
    expect(Object.fromEntries(stored)).toEqual({
      code: EMPTY_SWITCH_CODE,
      ...('code' in edit && { code: edit.code }),
      ...keys,
    });
    expect(store.get('constraint.ws.size')).toBe('1');
  });

  // Equal wind speeds are the boundary case: the return speed has to be lower than the maximum. An
  // output that is left alone is refused just as one that is opened too far.
  test.each([
    ['no condition', {}, '请选择约束条件'],
    ['equal wind speeds', { ...WIND, retrun_wind_speed: '12.5' }, '回撤风速必须要小于最大风速'],
    ['no direction', { ...NORTH_EAST, wind_direction: '' }, '请选择风向'],
    ['rain that is no number', { ...RAIN, rainfall_max: '2o' }, '雨量最大值必须是有效数值'],
    [
      'rain, roof open',
      { ...RAIN, code: opened('A', 'A') },
      '雨量大于20时，天窗位置需要设置在90%以内（包含）',
    ],
    [
      'rain, roof left alone',
      { ...RAIN, code: opened('Z', 'A') },
      '雨量大于20时，天窗位置需要设置在90%以内（包含）',
    ],
    [
      'rain, net left alone',
      { ...RAIN, code: opened('9', 'Z') },
      '雨量大于20时，内网位置需要设置在100%以内（包含）',
    ],
    [
      'north-east, roof open',
      { ...NORTH_EAST, code: opened('A', 'Z') },
      '风向为东北风时，天窗位置需要设置在90%以内（包含）',
    ],
    [
      'north-east, net left alone',
      { ...NORTH_EAST, code: opened('0', 'Z') },
      '风向为东北风时，内网位置需要设置在100%以内（包含）',
    ],
  ])('refuses %s', (_, edit, text) => {
    const { weather, store, said } = open(edition);
    // The whole text is compared, so a refused add may not leave even a raised size behind.
    const before = store.text();
    weather.change(edit);
    weather.add();
    expect(said).toEqual([text]);
    expect(store.text()).toBe(before);
  });

  test('an entry of an unknown condition has no line and keeps its place', async () => {
    const { weather, store } = open(edition, {
      'constraint.ws.size': 3,
      'constraint.ws.1.cond': 0,
      'constraint.ws.2.cond': 7,
      'constraint.ws.2.max_value': 33,
      'constraint.ws.3.cond': 1,
      'constraint.ws.3.max_value': 125,
      'constraint.ws.3.min_value': 80,
    });
    // Entry 2 has condition 7 and gets no row, yet the row after it still carries number 3.
    // Opening by position in the list would reach the wrong entry.
    expect(weather.rows()).toEqual([
      { entry: 1, columns: ['雨雪约束', '', ''] },
      { entry: 3, columns: ['风速约束', '12.5', '8'] },
    ]);
    weather.open(3);
    weather.change({ wind_speed_max: '13' });
    weather.modify();
    expect(store.get('constraint.ws.3.max_value')).toBe('130');
    weather.open(1);
    await weather.delete();
    // The unknown entry has moved from 2 to 1 and still has its 33: keys that the app cannot judge
    // are not cleared. The wind entry has moved from 3 to 2 with its new maximum.
    expect(store.get('constraint.ws.1.max_value')).toBe('33');
    expect(weather.rows()).toEqual([{ entry: 2, columns: ['风速约束', '13', '8'] }]);
  });

  test('what was typed stays when the page is entered again', () => {
    const { weather, store } = open(edition, {
      'constraint.ws.size': 1,
      'constraint.ws.1.cond': 0,
    });
    weather.change(WIND);
    // Opening a configuration page activates its device in the store. Doing so for the zone
    // already at hand must not reset the form.
    store.activate(ZONE);
    expect(weather.form()).toMatchObject(WIND);
  });

  test('what is typed for a new entry outlives another one, and is told of when the page is left', async () => {
    const { weather, store, said, leave } = open(edition, {
      'constraint.ws.size': 1,
      'constraint.ws.1.cond': 0,
    });
    weather.open(1);
    weather.modify();
    // The modify has emptied the form but left entry 1 selected. What is typed from here on
    // belongs to a new entry, so deleting entry 1 must not take it away.
    weather.change(WIND);
    await weather.delete();
    expect(store.get('constraint.ws.size')).toBe('0');
    expect(weather.form()).toMatchObject(WIND);
    // Drops the messages so far, so that the list below holds what leaving alone has caused.
    said.length = 0;
    leave();
    expect(said).toEqual(['刚才输入的内容没有保存，已放弃']);
  });

  test('an entry without a code can be modified', () => {
    const { device, store, said } = open(edition, {
      'constraint.ds.size': 1,
      'constraint.ds.1.name': 'a',
    });
    device.open(1);
    device.modify();
    expect(said).toEqual(['修改成功']);
    // The absent code was read as the empty one and is now written out. Device constraints keep it
    // under `ctrl`, weather constraints under `code`.
    expect(store.get('constraint.ds.1.ctrl')).toBe(EMPTY_SWITCH_CODE);
  });

  test('an entry without a name needs one: the emptied form must not take its place', () => {
    const { device, store, said } = open(edition, { 'constraint.ds.size': 1 });
    const before = store.text();
    device.open(1);
    device.modify();
    expect(said).toEqual(['请输入设备名称']);
    expect(store.text()).toBe(before);
  });

  test('a modify right after an add misses the selection first, then the form', () => {
    const { weather, said } = open(edition);
    weather.change(WIND);
    weather.add();
    // Adding selects nothing, so the first modify has no entry to work on.
    weather.modify();
    weather.open(1);
    weather.change({ wind_speed_max: '20' });
    weather.add();
    // Entry 1 is still selected, but the second add has emptied the form. The complaint is
    // therefore about the condition, and entry 1 is not overwritten with blanks.
    weather.modify();
    expect(said).toEqual(['添加成功', '请选择需要修改的气象约束', '添加成功', '请选择约束条件']);
  });

  test('a change that the store refuses leaves list, selection and form as they were', () => {
    const { device, store, said } = open(edition, {
      'constraint.ds.size': 1,
      'constraint.ds.1.name': 'a',
    });
    const before = store.text();
    device.open(1);
    device.change({ restrain_name: 'b' });
    const write = sessionStorage.setItem;
    // Makes storing fail as it does when the session storage is full. Add and modify then both
    // have to report it and change nothing.
    sessionStorage.setItem = () => {
      throw new Error('QuotaExceededError');
    };
    device.add();
    device.modify();
    // Put back before the expectations, so that a failing one does not leave a throwing storage to
    // later tests.
    sessionStorage.setItem = write;
    expect(said).toEqual(Array(2).fill(expect.stringContaining('存储空间不足')));
    expect(store.text()).toBe(before);
    expect(device.rows()).toEqual([{ entry: 1, columns: ['a'] }]);
    expect(device.selected()).toBe(1);
    expect(device.form().restrain_name).toBe('b');
  });
});

test('a name that the controller has stays, whatever it holds', () => {
  const store = filledStore('standard', 'constraint.ds.size=1^constraint.ds.1.name=1#空调^');
  const said: string[] = [];
  const device = runInInjectionContext(
    pageInjector(store, said),
    () => new RuleEditor(constraintRules(deviceConstraints)),
  );
  device.open(1);
  // The name holds a "#", which the standard edition refuses in a newly typed name. It passes here
  // because it equals the stored one, and the entry can still get another code.
  device.change({ code: opened('9', 'A') });
  device.modify();
  expect(said).toEqual(['修改成功']);
  expect(store.get('constraint.ds.1.name')).toBe('1#空调');
  // The modify has emptied the form, so the entry is opened again. This time the name differs from
  // the stored one and is checked.
  device.open(1);
  device.change({ restrain_name: '2#空调' });
  device.modify();
  expect(said.at(-1)).toContain('不能包含');
});

describe('where the editions differ', () => {
  // The damaged code has the right length of 32 but lower-case letters, so it is its characters
  // that the pro edition refuses.
  test.each<[string, Edition, object, string]>([
    ['no maximum', 'pro', { ...WIND, wind_speed_max: '' }, '最大风速和回撤风速必须是有效数值'],
    ['no maximum', 'standard', { ...WIND, wind_speed_max: '' }, '最大值需要输入'],
    ['no return speed', 'standard', { ...WIND, retrun_wind_speed: '' }, '回撤值需要输入'],
    ['no rainfall', 'pro', { ...RAIN, rainfall_max: '' }, '雨量最大值必须是有效数值'],
    ['no rainfall', 'standard', { ...RAIN, rainfall_max: '' }, '添加成功'],
    [
      'a damaged code',
      'pro',
      { ...WIND, code: 'z'.repeat(32) },
      '气象约束设备控制码必须是 32 位有效字符',
    ],
    ['a damaged code', 'standard', { ...WIND, code: 'z'.repeat(32) }, '添加成功'],
  ])('weather: %s, %s edition', (_, edition, edit, text) => {
    const { weather, said } = open(edition);
    weather.change(edit);
    weather.add();
    expect(said).toEqual([text]);
  });

  test.each<[string, Edition, string]>([
    ['', 'pro', '请输入设备名称'],
    ['\u3000', 'pro', '请输入设备名称'],
    ['1#风机', 'pro', '添加成功'],
    ['', 'standard', '请输入设备名称'],
    [' ', 'standard', '添加成功'],
    ['a^constraint.enable=0', 'standard', '约束名称不能包含 ^ = #'],
  ])('the name "%s", %s edition', (restrain_name, edition, text) => {
    const { device, said } = open(edition);
    device.change({ restrain_name });
    device.add();
    expect(said).toEqual([text]);
  });

  test.each<[Edition, string]>([
    ['pro', '设备约束数量不能超过 1000 条'],
    ['standard', '添加成功'],
  ])('the 1001st constraint, %s edition', (edition, text) => {
    // Setting the size is enough to count 999 entries. The first add makes the 1000th, which both
    // editions accept; the second goes beyond the limit of the pro edition.
    const { device, said } = open(edition, { 'constraint.ds.size': 999 });
    for (const restrain_name of ['1000', '1001']) {
      device.change({ restrain_name });
      device.add();
    }
    expect(said).toEqual(['添加成功', text]);
  });

  // The second entry is a rain constraint, for which `min_value` means nothing. When it moves up,
  // the pro edition carries the 88 along and the standard edition clears it. The standard edition
  // also deletes without a message.
  test.each<[Edition, string | undefined, string[]]>([
    ['pro', '88', ['删除成功']],
    ['standard', undefined, []],
  ])('what moves up behind a deleted one, %s edition', async (edition, leftover, toasts) => {
    const { weather, store, said } = open(edition, {
      'constraint.ws.size': 2,
      'constraint.ws.1.cond': 0,
      'constraint.ws.2.cond': 2,
      'constraint.ws.2.max_value': 50,
      'constraint.ws.2.min_value': 88,
    });
    weather.open(1);
    await weather.delete();
    expect(said).toEqual(toasts);
    expect(store.get('constraint.ws.1.max_value')).toBe('50');
    expect(store.get('constraint.ws.1.min_value')).toBe(leftover);
    expect(store.count('constraint.ws.')).toBe(1);
  });
});
