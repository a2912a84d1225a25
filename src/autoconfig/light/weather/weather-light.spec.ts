/*
 * Checks editing, storing and validating curtain settings by outdoor light against a filled config
 * store. Most tests run once for each edition, and where the editions differ the expected value is
 * chosen by the edition or stands in a column of its own. A test opens a light from given keys,
 * edits it with the pure functions of the model, submits it as the page would, and then looks at
 * the store or at the light that comes back. The tables at the end feed single faults to the
 * policies and compare the notices.
 */
import { describe, expect, test } from 'vitest';
import { CURTAINS } from '@core/outputs/outputs';
import { ConfigStore } from '../../store/config-store';
import { filledStore } from '../../store/testing/filled-store';
import { WorkingList } from '../../working-list';
import { POLICIES } from './policies';
import {
  asStored,
  inStoredOrder,
  readWeatherLight,
  writeWeatherLight,
} from './stored-weather-light';
import {
  WeatherLight,
  WeatherRule,
  addSegment,
  contentOf,
  correctRule,
  keepDelays,
  openSegment,
  putRule,
  removeSegment,
  shownRules,
  withMode,
  withRules,
} from './weather-light';

type Edition = ConfigStore['edition'];
const EDITIONS: Edition[] = ['standard', 'pro'];

/**
 * The defaults are the number of the first curtain and a position that both editions accept, so a
 * test names only what matters to it.
 */
const rule = (lux: number, netid = '10', percent = '5'): WeatherRule => ({
  lux: String(lux),
  netid,
  percent,
});
const lights = (light: WeatherLight) => shownRules(light).values.map(({ lux }) => lux);

/**
 * Without keys for the mode the light opens as a daily window, as only a stored time of '1' gives
 * segments.
 */
function open(edition: Edition, keys: Record<string, string | number> = {}) {
  const policy = POLICIES[edition];
  const store = filledStore(edition, '');
  store.edit((draft) => Object.entries(keys).forEach(([key, value]) => draft.set(key, value)));
  /** As the page does it. */
  const submit = (light: WeatherLight) => {
    // The ordered light is both written and handed on, so that the positions in the returned lists
    // are those in the store.
    const ordered = inStoredOrder(light, policy);
    store.edit((draft) => writeWeatherLight(draft, ordered, policy));
    return asStored(ordered);
  };
  return { policy, store, submit, light: readWeatherLight(store, policy) };
}

/**
 * Delays are in milliseconds as stored, and the rules stand by rising light, so that the reversal
 * on storing shows.
 */
const DIRECT = {
  'weatherlight.time': '0',
  'weatherlight.start_hour': '08',
  'weatherlight.start_minute': '30',
  'weatherlight.end_hour': '18',
  'weatherlight.end_minute': '00',
  'weatherlight.over_min_seconds': '1500',
  'weatherlight.over_max_seconds': '60000',
  'weatherlight.size': 2,
  'weatherlight.1.lux': '0',
  'weatherlight.1.id': '25',
  'weatherlight.1.percent': '0',
  'weatherlight.2.lux': '800',
  'weatherlight.2.id': '10',
  'weatherlight.2.percent': '5',
};

describe.each(EDITIONS)('curtains by outdoor light, %s edition', (edition) => {
  test('the daily window is stored as it was read, its rules by falling light', () => {
    const { store, submit, light } = open(edition, DIRECT);
    expect(light).toMatchObject({
      start_time: '08:30',
      end_time: '18:00',
      over_min_seconds: '1.5',
    });
    // putRule gives 0, 300, 800 for the screen; submitting turns this into 800, 300, 0.
    submit(withRules(light, putRule(light.rules, rule(300))));
    expect(store.get('weatherlight.over_min_seconds')).toBe('1500');
    expect(store.get('weatherlight.start_minute')).toBe('30');
    expect([1, 2, 3].map((i) => store.get(`weatherlight.${i}.lux`))).toEqual(['800', '300', '0']);
    // The rule for darkness was number 1 and is now number 3, and its curtain number has moved
    // with it.
    expect(store.get('weatherlight.3.id')).toBe('25');
    expect(store.get('weatherlight')).toBe('1');
  });

  test('one curtain has one position for each light', () => {
    const { light } = open(edition, DIRECT);
    // Same light and same curtain as the second stored rule, so it replaces that one and the list
    // stays at two.
    const rules = putRule(light.rules, rule(800, '10', '7'));
    expect(rules.values.map(({ percent }) => percent)).toEqual(['0', '7']);
  });

  test('what is typed for a segment stays with it, also after it was stored', () => {
    const { store, submit, light } = open(edition, { 'weatherlight.time': '1' });
    // The later start is added first, so that the pro edition has something to sort. The segment
    // for 06:00 sits at index 1.
    let edit = addSegment(addSegment(light, '12:00'), '06:00');
    edit = openSegment(edit, 1);
    const rules = [rule(0), rule(800), rule(300)].reduce(putRule, shownRules(edit));
    // The delays are set at the top of the light, where typing puts them; keepDelays copies them
    // into the opened segment.
    edit = keepDelays({ ...withRules(edit, rules), over_min_seconds: '2', over_max_seconds: '3' });
    expect(lights(openSegment(edit, 0))).toEqual([]);

    edit = submit(edit);
    // In the pro edition the segment has moved to index 0. Its rules still show only because the
    // current position moved with it.
    expect(lights(edit)).toEqual(['800', '300', '0']);
    // The second submit starts from what the first returned, and must add one rule to the three
    // stored ones without doubling them.
    submit(withRules(edit, putRule(shownRules(edit), rule(900))));
    // Sorted by start, 06:00 comes first in pro; standard keeps it second, as it was added.
    const place = edition === 'pro' ? 1 : 2;
    expect(store.get(`weatherillu.${place}.start_hour`)).toBe('06');
    expect(store.get(`weatherillu.${place}.over_max_seconds`)).toBe('3000');
    expect(store.get(`weatherillu.${place}.rule.1.lux`)).toBe('900');
    expect(store.count(`weatherillu.${place}.rule.`)).toBe(4);
  });

  test('rules of a segment go along to the daily window and leave the segment alone', () => {
    const { light } = open(edition, { 'weatherlight.time': '1' });
    let edit = openSegment(addSegment(light, '06:00'), 0);
    edit = withMode(withRules(edit, WorkingList.of([rule(0)])), '0');
    // By now the mode is the daily window, so the rule for 5 lux goes to its list and not to the
    // segment's.
    edit = withRules(edit, putRule(shownRules(edit), rule(5)));
    // Switching to segments closes the panel, so on the way back nothing is taken over and the
    // window keeps its own two rules.
    expect(lights(withMode(withMode(edit, '1'), '0'))).toEqual(['0', '5']);
    expect(lights(openSegment(withMode(edit, '1'), 0))).toEqual(['0']);
    // After the removal no segment is chosen, which shows an empty list.
    expect(lights(removeSegment(withMode(edit, '1')))).toEqual([]);
  });

  test('delays typed for a segment stay with it when another one is opened', () => {
    const { light } = open(edition, { 'weatherlight.time': '1' });
    const both = addSegment(addSegment(light, '06:00'), '12:00');
    const typed = { ...openSegment(both, 0), over_min_seconds: '60', over_max_seconds: '30' };
    // Opening the second segment saves the typed delays into the first; opening the first again
    // reads them from there.
    const back = openSegment(openSegment(typed, 1), 0);
    expect(back).toMatchObject({ over_min_seconds: '60', over_max_seconds: '30' });
    expect(back.segments.values[1]).toMatchObject({ over_min_seconds: '' });
  });

  test('looking at segments is no edit, and typing in one is', () => {
    const { light, submit } = open(edition);
    const two = addSegment(addSegment(withMode(light, '1'), '06:00'), '12:00');
    const first = { ...openSegment(two, 0), over_min_seconds: '60', over_max_seconds: '30' };
    // The delays are kept before submitting, because writing takes them from the segments and not
    // from the top of the light.
    const stored = submit(keepDelays(first));
    const second = openSegment(stored, 1);
    // Opening changes the current position and the delays on screen, which contentOf leaves out by
    // segments.
    expect(contentOf(second)).toEqual(contentOf(stored));
    // The typed 5 is only at the top of the light so far. It counts as an edit because contentOf
    // keeps the delays first.
    expect(contentOf({ ...second, over_min_seconds: '5' })).not.toEqual(contentOf(stored));
  });

  test('a corrected rule leaves neither itself nor its double behind', () => {
    const rules = WorkingList.of([rule(0), rule(500), rule(800)]);
    // Correcting 500 to 800 meets the rule already there for 800, which has to go. The old rule is
    // passed as the very object in the list, since correctRule finds it by identity.
    const corrected = correctRule(rules, rules.values[1]!, rule(800, '10', '7'));
    expect(corrected.values).toEqual([rule(0), rule(800, '10', '7')]);
  });

  test('the other mode goes in the pro edition only', () => {
    // Both modes have two entries in the store, though only the daily window is read.
    const { store, submit, light } = open(edition, { ...DIRECT, 'weatherillu.size': 2 });
    submit(light);
    expect(store.count('weatherillu.')).toBe(edition === 'pro' ? 0 : 2);
    submit(withMode(light, '1'));
    expect(store.count('weatherlight.')).toBe(edition === 'pro' ? 0 : 2);
    // Clearing the window empties its list of rules but leaves its clock times, in both editions.
    expect(store.get('weatherlight.start_hour')).toBe('08');
  });
});

test('pro: rules taken over from a segment bring nothing of the stored rules that had their numbers', () => {
  const document = {
    weatherillu: [{ rules: [{ lux: '0', id: '10', percent: '0' }] }],
    weather: { time: '1', thresholds: [{ lux: '7', note: 'x' }] },
  };
  const store = filledStore('pro', JSON.stringify(document));
  // Opening the segment first matters: withMode takes its rules over only while the panel is
  // shown.
  const light = withMode(openSegment(readWeatherLight(store, POLICIES.pro), 0), '0');
  store.edit((draft) => writeWeatherLight(draft, light, POLICIES.pro));
  // The rule was number 1 in its segment and becomes number 1 of the window. The note on the
  // former number 1 must not cling to it.
  expect(JSON.parse(store.text()).weather.thresholds).toEqual([
    { lux: '0', id: '10', percent: '0' },
  ]);
});

/**
 * Valid in both editions, also with a delay of zero; each row below spoils one thing in it.
 */
const WINDOW: Partial<WeatherLight> = {
  time_control: '0',
  start_time: '08:00',
  end_time: '18:00',
  over_min_seconds: '60',
  over_max_seconds: '0',
  rules: WorkingList.of([rule(0), rule(800)]),
};
const SEGMENT = {
  start_time: '06:00',
  over_min_seconds: '0',
  over_max_seconds: '1',
  rules: WorkingList.of([rule(0)]),
};
/**
 * Each argument gives one segment and overrides parts of the valid one. Two arguments without a
 * start therefore share 06:00, and no argument means no segments.
 */
const segments = (...parts: Partial<typeof SEGMENT>[]): Partial<WeatherLight> => ({
  time_control: '1',
  segments: WorkingList.of(parts.map((part) => ({ ...SEGMENT, ...part }))),
});

// The row with two segments has two faults: pro reports the repeated start before it gets to the
// delay, while standard checks only the delay.
test.each<[Partial<WeatherLight>, pro: string | undefined, standard: string | undefined]>([
  [WINDOW, undefined, undefined],
  [
    { ...WINDOW, over_min_seconds: '' },
    '请输入有效的开关延时时间',
    '请输入光照不足，延时开网的时间',
  ],
  [{ ...WINDOW, over_max_seconds: '-2' }, '请输入有效的开关延时时间', undefined],
  [{ ...WINDOW, end_time: '08:00' }, '开始时间必须小于结束时间', '开始时间不能大于结束时间'],
  [{ ...WINDOW, rules: WorkingList.empty() }, '请输入控制逻辑', '请输入控制逻辑'],
  [
    { ...WINDOW, rules: WorkingList.of([rule(1)]) },
    '请添加0光照的拉网配置',
    '请添加0光照的拉网配置',
  ],
  [
    { ...WINDOW, rules: WorkingList.of([rule(0), rule(5, '')]) },
    '光照控制的第 2 条光照规则无效',
    undefined,
  ],
  [segments(), '请至少添加一个光照控制时间段', undefined],
  [
    segments({}, { over_max_seconds: '' }),
    '光照控制时间段不能使用重复的开始时间',
    '请输入光照过大时候的开关延时时间',
  ],
  [segments({ start_time: '8:30' }), '第 1 个时间段缺少有效开始时间', undefined],
  [segments({ over_min_seconds: '-1' }), '第 1 个时间段的延时时间无效', undefined],
  [segments({ rules: WorkingList.empty() }), '第 1 个时间段没有光照规则', undefined],
  [segments({ rules: WorkingList.of([rule(9)]) }), '第 1 个时间段缺少 0 lux 规则', undefined],
])('submitting %j: pro says %s, standard %s', (part, pro, standard) => {
  const said = (edition: Edition) => {
    // The part is laid over a freshly opened light, so fields that a row leaves out have the
    // values of an empty store.
    const notice = POLICIES[edition].fault({ ...open(edition).light, ...part });
    // Notices are plain strings or pairs of heading and text; only the text is compared.
    return typeof notice === 'string' ? notice : notice?.[1];
  };
  expect(said('pro')).toBe(pro);
  expect(said('standard')).toBe(standard);
});

test.each<[WeatherRule, pro: string | undefined, standard: string | undefined]>([
  [rule(0), undefined, undefined],
  [rule(-1), '光照、设备和控制百分比必须填写有效数值', undefined],
  [rule(0, '11'), '请选择有效的控制设备', undefined],
  [rule(0, ''), '光照、设备和控制百分比必须填写有效数值', '请选择控制光照的网'],
  [rule(0, '10', ''), '光照、设备和控制百分比必须填写有效数值', '请选择网需要到哪个位置'],
  [rule(0, '10', '100'), undefined, undefined],
])('adding %j: pro says %s, standard %s', (one, pro, standard) => {
  // Only the curtain with number 10 is on offer, so '11' is a known curtain that pro still
  // refuses. Standard does not look at the offer.
  const offered = CURTAINS.slice(0, 1);
  expect(POLICIES.pro.ruleFault(one, offered)?.[1]).toBe(pro);
  expect(POLICIES.standard.ruleFault(one, offered)?.[1]).toBe(standard);
});
