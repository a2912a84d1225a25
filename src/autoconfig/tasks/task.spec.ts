/*
 * Checks how tasks pass between form and store, which faults each edition reports, and how a task
 * is matched with the controller's list. The helpers lay keys into a store as task 1, run the
 * functions under test on it and hand back plain values to compare. What the editions share runs
 * once for each of them; where they differ, tables hold the result expected of each.
 */
import { describe, expect, test } from 'vitest';
import { EMPTY_SWITCH_CODE } from '@core/outputs/device-switch-code';
import { CurtainField, outputOf } from '@core/outputs/outputs';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import { POLICIES } from './policies';
import { EMPTY_TASK, Task, numberOnController, readTask, writeTask } from './task';
import { withCurtain } from './task-outputs';

type Edition = ConfigStore['edition'];

/**
 * Free of faults in both editions, so a fault found after a change comes from that change.
 */
const VALID: Task = {
  ...EMPTY_TASK,
  jobid: '38',
  jobname: '降温',
  start_time: '08:00:00',
  end_time: '18:00:00',
  delay_seconds: '60',
};

const PREFIX = 'triggerjob.1.';

function storeWith(edition: Edition, keys: Record<string, string>): ConfigStore {
  const store = filledStore(edition, '');
  store.edit((draft) => {
    draft.set('triggerjob.size', 1);
    for (const [key, value] of Object.entries(keys)) draft.set(PREFIX + key, value);
  });
  return store;
}

/** Task 1's keys after the task was stored over what stood there. */
function written(edition: Edition, task: Task, before: Record<string, string> = {}) {
  const store = storeWith(edition, before);
  store.edit((draft) => writeTask(draft, 1, task, POLICIES[edition].keepsUnused));
  const keys = store.keys(PREFIX).map((key) => [key.slice(PREFIX.length), store.get(key)]);
  return Object.fromEntries(keys) as Record<string, string>;
}

const read = (edition: Edition, keys: Record<string, string>) =>
  readTask(storeWith(edition, keys), 1, '');

const fault = (edition: Edition, change: Partial<Task>, usedCodes: string[] = []) => {
  const task = { ...VALID, ...change };
  // The first fault counts, as in the editor. Its empty parts are left out: a text followed by ''
  // becomes that text alone, while two texts are joined by a colon.
  const found = POLICIES[edition].checks.map((check) => check(task, usedCodes)).find(Boolean);
  return found?.filter(Boolean).join(': ');
};

const range = (...limits: string[]) => ({ on: true, limits });

describe.each<Edition>(['standard', 'pro'])('tasks, %s edition', (edition) => {
  test('a task that only runs for a while has every key', () => {
    const sensors = `air_light air_temp air_wet co2 gnd_temp1 gnd_temp2 gnd_temp3 gnd_wet1 gnd_wet2
      gnd_wet3 light max_temp_diff rainsnow temp wet windspeed`;
    const curtains = `extnet1_as_if extnet2_as_if extnet3_as_if extnet4_as_if extnet5_as_if
      innet_as_if keep_as_warm out_net_as_if side3_as_if side_as_if sky_as_if`;
    // Sensors are switched off by their key with .on, curtains by the bare key. As toEqual allows
    // no further keys, this also shows that no period, limit or curtain position is stored.
    const off = [...sensors.split(/\s+/).map((key) => `${key}.on`), ...curtains.split(/\s+/)];
    expect(written(edition, VALID)).toEqual({
      id: '38',
      name: '降温',
      start: '08:00:00',
      end: '18:00:00',
      period_type: '0',
      valid: '0',
      trigger_type: '2',
      delay_second: '60',
      check_condition: '0',
      switcher: '00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000',
      ...Object.fromEntries(off.map((key) => [key, '0'])),
    });
  });

  test('conditions and curtains are stored in the units of the controller and read back', () => {
    // Reading gives an entry for each sensor condition, even for those that are off. The task
    // below therefore starts from such a full set, or the comparison at the end would fail.
    const roof = withCurtain(VALID, outputOf('sky'), true);
    const task: Task = {
      ...roof,
      daytimes: 'repeat',
      break_seconds: '600',
      conditions: {
        ...read(edition, written(edition, VALID)).conditions,
        temp: range('18.5', '25'),
        gnd_wet1: range('0.07', '0.6'),
        light: range('800', '1000'),
        max_temp_diff: range('2.5'),
        rainsnow: range(),
      },
      switcher: '10ZA000Z0ZZ0000ZZZ0000000ZZZ0001',
      awaited: new Set<CurtainField>(['sky']),
    };
    // The factor depends on the sensor: 18.5 for temp becomes 185, 0.07 for gnd_wet1 becomes 7,
    // and light keeps its 1000. The A in the fourth place of the switch code means 100 % for sky,
    // stored as 10 tenths.
    const keys = written(edition, task);
    expect(keys).toMatchObject({
      period_type: '1',
      period: '600',
      'temp.begin_value': '185',
      'temp.end_value': '250',
      'gnd_wet1.begin_value': '7',
      'gnd_wet1.end_value': '60',
      'light.end_value': '1000',
      'max_temp_diff.value': '25',
      'rainsnow.on': '1',
      switcher: '10ZA000Z0ZZ0000ZZZ0000000ZZZ0001',
      sky_as_if: '1',
      'sky_as_if.value': '10',
    });
    expect(read(edition, keys)).toEqual(task);
  });

  test('a number that ends in its point is stored as a whole one', () => {
    const task: Task = { ...VALID, delay_seconds: '5.', conditions: { light: range('800.', '9') } };
    expect(written(edition, task)).toMatchObject({ delay_second: '5', 'light.begin_value': '800' });
  });

  // Moved follows from the switch code alone, awaited from the curtain's own keys: these need a
  // "1" and a value from 0 to 10, so Z and 11 do not count.
  test.each([
    ['Z', '1', '5', false, true],
    ['3', '1', 'Z', true, false],
    ['3', '1', '11', true, false],
    ['3', '0', '3', true, false],
  ])('a roof at "%s" with the condition %s at "%s"', (order, on, value, isMoved, isAwaited) => {
    const switcher = `00Z${order}`;
    const task = read(edition, { switcher, sky_as_if: on, 'sky_as_if.value': value });
    expect([task.moved.has('sky'), task.awaited.has('sky')]).toEqual([isMoved, isAwaited]);
    // A stored code of four places is filled up from the empty code, from the fifth place on.
    expect(task.switcher).toBe(switcher + EMPTY_SWITCH_CODE.slice(4));
  });

  test.each([
    ['2024-05-01T08:30:15.000Z', '08:30:15'],
    ['08:30', '08:30:00'],
    ['8:5:0', '08:05:00'],
    ['24:00:00', ''],
  ])('the stored time %s', (start, time) => {
    expect(read(edition, { start }).start_time).toBe(time);
  });

  test('a roof that is taken in begins closed, one that is let go is no condition', () => {
    const shut = withCurtain(VALID, outputOf('sky'), true);
    expect(shut.switcher).toBe('00Z0000Z0ZZ0000ZZZ0000000ZZZ0000');
    // Letting the curtain go undoes three things: its order is Z again, and it leaves both sets.
    // If one were forgotten, the task would differ from VALID.
    const task = withCurtain({ ...shut, awaited: new Set(['sky']) }, outputOf('sky'), false);
    expect(task).toEqual(VALID);
  });

  // The text is both title and expected fault. The first rows also fix the order of the checks:
  // with duration and code blank the duration is reported, with code and name blank the code.
  test.each<[string, Partial<Task>]>([
    ['请输入持续执行时间', { delay_seconds: '', jobid: '' }],
    ['请输入任务编码', { jobid: '', jobname: '' }],
    ['请输入任务名称', { jobname: '' }],
    ['请输入间隔时间', { daytimes: 'repeat' }],
    ['不允许开始时间大于结束时间', { start_time: '18:00:01' }],
    ['提示: 最大温差条件必须填写有效数值', { conditions: { max_temp_diff: range('2o') } }],
    [
      '提示: 风速条件的开始值和结束值必须是有效数值',
      { conditions: { windspeed: range('1', 'x') } },
    ],
  ])('%s', (text, change) => {
    expect(fault(edition, change)).toBe(text);
  });

  test('a new task takes no used code', () => {
    expect(fault(edition, {}, ['37', '38'])).toBe('已存在任务任务编号: 编号：38');
  });
});

describe('where the editions differ', () => {
  // After the change come the faults expected of standard and pro; undefined means accepted. In
  // the last row keepwarm is in both sets while its order is still Z, so there is no position to
  // wait for.
  test.each<[string, Partial<Task>, string | undefined, string | undefined]>([
    [
      'a range upside down',
      { conditions: { co2: range('9', '8'), windspeed: range('30', '25') } },
      '不允许开始风速大于结束风速',
      '提示: 风速条件的开始值不能大于结束值',
    ],
    [
      'an empty limit',
      { conditions: { temp: range('', '5') } },
      undefined,
      '提示: 温度条件的开始值和结束值必须是有效数值',
    ],
    [
      'a negative duration',
      { delay_seconds: '-1' },
      undefined,
      '提示: 任务延时秒数必须是非负有效数值',
    ],
    [
      'a blank interval',
      { daytimes: 'repeat', break_seconds: ' ' },
      '请输入循环间隔时间',
      '提示: 重复周期必须是非负有效数值',
    ],
    [
      'no end',
      { end_time: '' },
      '请输入结束时间',
      '提示: 任务开始时间和结束时间格式必须为 HH:mm:ss',
    ],
    [
      'a name that breaks the file',
      { jobname: 'a^b=1' },
      '提示: 任务名称不能包含 ^ = #',
      undefined,
    ],
    [
      'a curtain awaited nowhere',
      { moved: new Set(['keepwarm']), awaited: new Set(['keepwarm']) },
      undefined,
      '配置保存失败: keep_as_warm 条件值必须是有效数值',
    ],
  ])('%s', (_, change, standard, pro) => {
    expect([fault('standard', change), fault('pro', change)]).toEqual([standard, pro]);
  });

  // The object is what remains of the four keys set before. The interval and the curtain's
  // position depend on the edition; the limit of temp stays in both, as a task triggered by time
  // skips the sensor loop of writeTask.
  test.each<[Edition, object]>([
    [
      'standard',
      { period: '600', sky_as_if: '0', 'sky_as_if.value': '5', 'temp.end_value': '250' },
    ],
    ['pro', { sky_as_if: '0', 'temp.end_value': '250' }],
  ])('what a task no longer uses, %s edition', (edition, left) => {
    const before = {
      period: '600',
      sky_as_if: '1',
      'sky_as_if.value': '5',
      'temp.end_value': '250',
    };
    const keys = written(edition, { ...VALID, trig_type: 'trig_ontime' }, before);
    const kept = Object.entries(keys).filter(([key]) => key in before);
    expect(Object.fromEntries(kept)).toEqual(left);
  });

  test('an empty limit means 0 where it is allowed', () => {
    const keys = written('standard', { ...VALID, conditions: { temp: range('', '5') } });
    expect(keys['temp.begin_value']).toBe('0');
  });
});

// 38 has moved up to number 1 but is found in place 2. 40 is unknown, yet 38 is gone from the
// edited codes, so place 2 still holds. 39 has no third place to fall back on.
test.each([
  ['the second after the first was deleted', ['38'], 1, 2],
  ['one that got another code', ['37', '40'], 2, 2],
  ['one that is new', ['37', '38', '39'], 3, undefined],
])('a controller with tasks 37 and 38 counts %s', (_, edited, number, expected) => {
  expect(numberOnController(['37', '38'], edited, number)).toBe(expected);
});
