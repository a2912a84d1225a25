/*
 * Pins down how soil rules are stored and read back in the standard and the pro edition, and which
 * entries are refused for soil rules and timed jobs. The soil tests mostly edit a filled store and
 * compare its contents, while those for timed jobs call plain functions. RULE, LISTED and the
 * valves are shared, so a change to one of them shifts the expected values of several tests.
 */
import { expect, test } from 'vitest';
import { HUB_POLICIES } from '../hub/hub-policy';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import {
  SENSORS,
  SOIL_POLICIES,
  Sensor,
  SoilRule,
  firstWithRule,
  hasPlaceFor,
  isOpened,
  readSoilRule,
  soilRuleFault,
  writeSoilRule,
} from './soil-rules';
import { TimedJob, copyFault, jobFault, noJobText } from './timed-jobs';
import { wateringValves } from './watering-valves';

/**
 * Valve 1 is at index 22, where the name ends in 22 - 21 = 1. Index 23 has a curtain's name, so
 * number 2 is no valve in these tests.
 */
const valves = wateringValves(
  Array.from({ length: 32 }, (_, i) => (i === 23 ? '幕布3' : `浇水${i - 21}`)),
);
const RULE: SoilRule = { valves: [1, 3], wet: '5.5', minutes: '10' };

test('a soil rule is stored whole, for its valves alone', () => {
  const store = filledStore('standard', 'size=4^');
  store.edit((draft) => writeSoilRule(draft, '2', { ...RULE, valves: [1, 2, 3] }, valves));
  // A humidity of 5.5 is stored as 550, and 10 minutes as 600 seconds. The first and third digits
  // of control are set. Valve 2 was asked for as well, but drives a motor, so its digit stays 0.
  expect(store.keys('rule.5.').map((key) => [key, store.get(key)])).toEqual(
    expect.arrayContaining([
      ['rule.5.dev', '5'],
      ['rule.5.wet', '550'],
      ['rule.5.duration', '600'],
      ['rule.5.control', '1010000000000000'],
    ]),
  );
  expect(firstWithRule(store)).toBe('2');
  expect(readSoilRule(store, '2')).toEqual(RULE);
});

test('what is stored for a relay that drives a motor is not shown as watering', () => {
  // Only the second digit is set, which belongs to the motor. The 90 seconds are still read, as
  // 1.5 minutes.
  const store = filledStore('standard', 'rule.4.control=0100000000000000^rule.4.duration=90^');
  const rule = readSoilRule(store, '1');
  expect(firstWithRule(store)).toBeUndefined();
  expect(rule).toMatchObject({ minutes: '1.5', wet: '' });
  expect(valves.some((valve) => isOpened(rule, valve))).toBe(false);
});

test('a pro configuration that declares too few rules takes none for soil, and stays as it was', () => {
  const store = filledStore('pro', '{"rules":[{},{},{}]}');
  const before = store.text();
  expect(() => store.edit((draft) => writeSoilRule(draft, '1', RULE, valves))).toThrow('“size”');
  // The failed edit must leave nothing half written, so the whole text is compared.
  expect(store.text()).toBe(before);
});

test('a pro configuration has a place for each sensor after a reset, and where it declares none', () => {
  const store = filledStore('pro', HUB_POLICIES.pro.newConfig);
  for (const sensor of SENSORS) {
    expect(hasPlaceFor(store, sensor)).toBe(true);
    store.edit((draft) => writeSoilRule(draft, sensor, RULE, valves));
    // Loads the store from its own text, so that the next sensor meets what was really stored.
    store.load(store.text());
  }
  expect(SENSORS.map((sensor) => readSoilRule(store, sensor))).toEqual([RULE, RULE, RULE]);
  expect(hasPlaceFor(filledStore('pro', '{"version":"1"}'), '3')).toBe(true);
  expect(hasPlaceFor(filledStore('pro', '{"rules":[{},{},{}]}'), '1')).toBe(false);
});

// Humidity above 100 and zero minutes are refused in pro but pass in standard. There '5^' is
// refused, as ^ separates the stored settings. Choosing valve 2 alone counts as choosing none,
// since it drives a motor.
test.each<[ConfigStore['edition'], Sensor | undefined, Partial<SoilRule>, string | undefined]>([
  ['pro', '1', { wet: '0' }, undefined],
  ['pro', '1', { wet: '100' }, undefined],
  ['pro', '1', { wet: '100.5' }, '请设置湿度条件！'],
  ['pro', '1', { minutes: '0' }, '请设置持续分钟！'],
  ['standard', '1', { wet: '100.5', minutes: '0' }, undefined],
  ['standard', '1', { wet: '5^' }, '请设置湿度条件！'],
  ['standard', undefined, {}, '请选择传感器！'],
  ['standard', '1', { valves: [2] }, '请选择浇水设备！'],
])('%s: a rule for sensor %s with %j answers %s', (edition, sensor, change, expected) => {
  const rule = { ...RULE, ...change };
  expect(soilRuleFault(SOIL_POLICIES[edition], sensor, rule, valves)).toBe(expected);
});

const job = (start: string, end: string, valve = '03'): TimedJob => ({
  valve,
  day: '2024-05-01',
  start,
  end,
});
const LISTED = job('08:00', '09:00');
const TAKEN = '这段时间内的浇水条件已经存在！';

// Jobs may touch: 07:00 to 08:00 fits before one that starts at 08:00. Another valve is free at
// the same time.
test.each([
  [job('00:00', '00:00'), '开始时间不能等于结束时间'],
  [job('09:00', '08:00'), '开始时间不能大于结束时间'],
  [job('09:00', '10:00'), undefined],
  [job('07:00', '08:00'), undefined],
  [job('07:30', '08:30'), TAKEN],
  [job('08:30', '09:30'), TAKEN],
  [job('07:00', '10:00'), TAKEN],
  [job('07:00', '10:00', '04'), undefined],
  [job('08:15', '08:45'), undefined],
])('beside a job from 8 to 9, %j answers %s', (added, expected) => {
  expect(jobFault(added, [LISTED])).toBe(expected);
});

// The cycle may be 30 days but not 31, which has a message of its own. Empty, zero, fractional and
// ten-digit entries share the other message.
test.each([
  ['30', '1', undefined],
  ['31', '1', '拷贝周期不能大于30天'],
  ['', '1', '请输入正确的拷贝参数'],
  ['1', '0', '请输入正确的拷贝参数'],
  ['1.5', '2', '请输入正确的拷贝参数'],
  ['1', '1234567890', '请输入正确的拷贝参数'],
])('copying every %j days, %j times, answers %s', (cycle, copies, expected) => {
  expect(copyFault(cycle, copies)).toBe(expected);
});

test('a valve without a job on the day tells the days that have one', () => {
  expect(noJobText(LISTED, ['20240503', '20240507'])).toBe(
    '03号浇水设备在 20240501日没有设置任务！\n03号浇水设备在 20240503 20240507  日期才有任务',
  );
  expect(noJobText(LISTED, [])).toBe('03号浇水设备在任何日期都没有设置任务！');
});
