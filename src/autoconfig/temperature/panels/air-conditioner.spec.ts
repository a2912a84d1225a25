/*
 * Exercises the reading, checking and storing of one period's air conditioner settings in both
 * editions. The helper reads the period from a filled store, lays a change over it, and returns
 * either the fault text or the keys that were written. One table can therefore list stored results
 * and refusals side by side. Further tests cover the paired start and stop conditions and the
 * editions' different handling of a missing temperature.
 */
import { describe, expect, it } from 'vitest';
import { filledStore } from '../../store/testing/filled-store';
import {
  AirConditioner,
  airConditionerFault,
  readAirConditioner,
  withMode,
  withStartCondition,
  withStopCondition,
  writeAirConditioner,
} from './air-conditioner';
import { PANEL_POLICIES } from './policies';

const PERIOD = 'rule.1.group.2.';

/**
 * Gives the fault text, or the keys under 'rule.1.group.' with this period's prefix cut off. A key
 * written to another period would keep its full name and so fail the comparison.
 */
function stored(edition: 'standard' | 'pro', change: Partial<AirConditioner>, before = {}) {
  const store = filledStore(edition, '');
  store.edit((draft) => {
    draft.set('rule.1.groupsize', 3);
    Object.entries(before).forEach(([key, value]) => draft.set(PERIOD + key, String(value)));
  });
  // The change comes last in the spread, so even an explicit undefined replaces what was read.
  const edit = { ...readAirConditioner(store, PERIOD), ...change };
  const policy = PANEL_POLICIES[edition];
  const fault = airConditionerFault(edit, policy);
  if (fault) return fault;
  store.edit((draft) => writeAirConditioner(draft, PERIOD, edit, policy));
  const keys = store.keys('rule.1.group.').map((key) => [key.replace(PERIOD, ''), store.get(key)]);
  return Object.fromEntries(keys);
}

/**
 * 26.35 has one decimal too many: times 10 it is 263.5, stored cut down as 263.
 */
const ON_TIME = { irac_how_run: '1', irAcModel: '0', irAcWind: '1', irAcTemp: '26.35' };
/**
 * withMode supplies both comparisons, which the literal lacks: mode '1' starts at '0' and so stops
 * at '1'. The stop of -0.05 shows that cutting goes downwards: -0.5 becomes -1, not 0.
 */
const BY_TEMPERATURE = {
  ...withMode(
    {
      ...ON_TIME,
      irac_how_run: '2',
      irac_start_temp: '25.55',
      irac_stop_temp: '-0.05',
    } as AirConditioner,
    '1',
  ),
};

describe.each(['standard', 'pro'] as const)(
  'air conditioner of a period, %s edition',
  (edition) => {
    // A period without iraclt reads its stop comparison as '0', the opposite of anything but '0'.
    // That is why irac_lt_stop_temp appears even where the period does not run.
    it.each([
      [{ irac_how_run: '0' }, { irachow: '0', irac_lt_stop_temp: '0' }],
      [
        ON_TIME,
        { irachow: '1', irac_lt_stop_temp: '0', irAcTemp: '263', irAcModel: '0', irAcWind: '1' },
      ],
      [
        BY_TEMPERATURE,
        {
          irachow: '2',
          iraclt: '0',
          irac_start_temp: '255',
          irac_lt_stop_temp: '1',
          irac_stop_temp: '-1',
          irAcTemp: '263',
          irAcModel: '1',
          irAcWind: '1',
        },
      ],
      [{}, '控制模式选择不正确,请退出重新设置'],
      [{ ...ON_TIME, irAcModel: '' }, '空调控制模式选择不正确,请退出重新设置'],
      [{ ...ON_TIME, irAcTemp: '26a' }, '空调的温度不正确,请退出重新设置'],
      [{ ...ON_TIME, irAcWind: '' }, '空调的风速不正确,请退出重新设置'],
      [{ ...ON_TIME, irac_how_run: '2' }, '启动空调的温度条件选择不正确,请退出重新设置'],
      [{ ...BY_TEMPERATURE, irac_stop_temp: '1^2' }, '关闭空调的温度不正确,请退出重新设置'],
    ])('%j is stored as %j', (change, expected) => {
      expect(stored(edition, change)).toEqual(expected);
    });

    // The stop comparison comes from iraclt and not from its own key, so setting '0' there is
    // enough to read '1' for the stop.
    it('reads back what it stored, and stops on the other side of where it starts', () => {
      const store = filledStore(edition, '');
      store.edit((draft) => {
        draft.set(`${PERIOD}irac_start_temp`, '-5');
        draft.set(`${PERIOD}iraclt`, '0');
      });
      const edit = readAirConditioner(store, PERIOD);
      expect(edit).toMatchObject({ irac_start_temp: '-0.5', irac_lt_stop_temp: '1' });
      expect(withStartCondition(edit, '1').irac_lt_stop_temp).toBe('0');
      expect(withStopCondition(edit, '0').irac_lt_temp).toBe('1');
      // Mode '2' turns the start of '0' into '1' and the stop with it, while mode '3' leaves the
      // start at '0'.
      expect(withMode(edit, '2')).toMatchObject({ irac_lt_temp: '1', irac_lt_stop_temp: '0' });
      expect(withMode(edit, '3').irac_lt_temp).toBe('0');
    });
  },
);

// Undefined means that the period never had a temperature, '' that it was emptied. Only the
// standard edition refuses the first, and it stores the second as 0, where pro stores no key.
it.each([
  ['pro', undefined, undefined],
  ['pro', '', undefined],
  ['standard', undefined, '空调的温度不正确,请退出重新设置'],
  ['standard', '', '0'],
] as const)('%s: with a temperature of %j it stores %j', (edition, irAcTemp, expected) => {
  const result = stored(edition, { ...ON_TIME, irAcTemp });
  expect(typeof result === 'string' ? result : result['irAcTemp']).toBe(expected);
});
