/*
 * Runs the three fill lights through reading, checking and storing, against a filled store. Each
 * case goes through outcome(), which lays a change over the form that was read and gives back
 * either the fault text or the stored settings. The first group expects the same from both
 * editions, the second pins down where their policies part. The cases at the end check the light
 * total by itself.
 */
import { describe, expect, test } from 'vitest';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import { daytime } from './daytime';
import { FillLight, FillLightForm, POLICIES, faultOf, storeFillLight } from './fill-light';
import { sunrise } from './sunrise';
import { lightTotal, sunset } from './sunset';

type Edition = ConfigStore['edition'];

/** What is said, or else what stands in the configuration after the form was changed and stored. */
function outcome<Form extends FillLightForm>(
  light: FillLight<Form>,
  edition: Edition,
  change: Partial<Form>,
  before: Record<string, string> = {},
): string | Record<string, string> {
  // What is left of the enable key without 'enable' is the prefix of the light's settings. It is
  // put before the keys of `before` and taken off the result, so the cases can use short names.
  const block = light.enable.replace('enable', '');
  const store = filledStore(edition, '');
  store.edit((draft) =>
    Object.entries(before).forEach(([key, value]) => draft.set(block + key, value)),
  );
  const policy = POLICIES[edition];
  // Fields that a case doesn't change keep what was read from the store.
  const form = { ...light.read(store, policy), ...change };
  const fault = faultOf(light, form, policy);
  if (fault !== undefined) return fault;
  store.edit((draft) => storeFillLight(draft, light, form, policy));
  // All keys of the store are returned, so toEqual also fails on a setting that should not have
  // been written.
  return Object.fromEntries(store.keys().map((key) => [key.replace(block, ''), store.get(key)!]));
}

const ON = { isOn: true };
const STATION = {
  ...ON,
  type: '0',
  air_min_lux: '0',
  air_max_lux: '900',
  swith_delay_minute: '5',
} as const;

describe.each<Edition>(['standard', 'pro'])('fill lights, %s edition', (edition) => {
  test('by the light of the weather station', () => {
    // An edited number is tidied on its way to the store: '0900.50' becomes '900.5'. The shade
    // setting was never touched and is written as '0'.
    expect(outcome(daytime, edition, { ...STATION, air_max_lux: '0900.50' })).toEqual({
      enable: '1',
      type: '0',
      air_min_lux: '0',
      air_max_lux: '900.5',
      swith_delay_minute: '5',
      closeWhenShade: '0',
    });
  });

  test('from sunrise to a time of day', () => {
    // With type '0' the typed start of 05:00:00 is not kept: its three parts are stored as '00'.
    // The end is split into '09', '30' and '05'.
    const form = { ...ON, type: '0', start_time: '05:00:00', end_time: '09:30:05' } as const;
    expect(outcome(sunrise, edition, { ...form, air_max_light: '80', max_light: '60' })).toEqual({
      enable: '1',
      type: '0',
      in_hour: '00',
      in_minute: '00',
      in_second: '00',
      in_end_hour: '09',
      in_end_minute: '30',
      in_end_second: '05',
      air_max_light: '80',
      max_light: '60',
    });
  });

  test('in the evening at a time of day, while it is dark', () => {
    const form = { ...ON, type: '1', start_time: '18:05:00', with_light_low: '1' } as const;
    const numbers = { in_min_lux: '100', in_min_mol: '12.5', max_minute: '90' };
    expect(outcome(sunset, edition, { ...form, ...numbers })).toEqual({
      enable: '1',
      type: '1',
      in_hour: '18',
      in_minute: '05',
      in_second: '00',
      with_light_low: '1',
      ...numbers,
    });
  });

  test('a setting that was not edited goes back as it came, one that is no number is asked for', () => {
    // The unedited '0150' keeps its leading zero, while 'x' is read as an empty field and so has
    // to be typed before saving.
    const before = { type: '0', air_min_lux: '0150', air_max_lux: 'x', swith_delay_minute: '5' };
    expect(outcome(daytime, edition, ON, before)).toBe('气象站光照的关闭补光条件不能为空');
    expect(outcome(daytime, edition, { ...ON, air_max_lux: '900' }, before)).toMatchObject({
      air_min_lux: '0150',
      air_max_lux: '900',
    });
  });
});

describe('where the editions differ', () => {
  test('a fill light that is off', () => {
    const off = { isOn: false };
    // Pro neither checks nor writes the settings of a light that is off, so the stored type stays.
    // Standard checks them all the same and finds the empty fields.
    expect(outcome(daytime, 'pro', off, { type: '1' })).toEqual({ enable: '0', type: '1' });
    expect(outcome(daytime, 'standard', off)).toBe('符合条件不能为空');
    expect(outcome(sunrise, 'standard', off)).toBe('气象站光照条件不能为空');
    expect(outcome(sunset, 'standard', off)).toBe('启动补光的光总量最小值不能为空');
  });

  test('a choice that was never made', () => {
    const day = { ...ON, swith_delay_minute: '5' };
    expect(outcome(daytime, 'pro', day)).toBe('请选择补光判断方式');
    // A stored '2' is neither of the two options, so the form shows no choice; standard then
    // leaves the '2' where it is.
    expect(outcome(daytime, 'standard', day, { type: '2' })).toMatchObject({ type: '2' });
    const morning = { ...ON, air_max_light: '1', max_light: '1' };
    expect(outcome(sunrise, 'pro', morning)).toBe('请选择日出补光方式');
    // Sunrise does not leave the type out: without a choice, standard stores '1'. Sunset below
    // stores no type at all.
    expect(outcome(sunrise, 'standard', morning)).toMatchObject({ type: '1', in_hour: '00' });
    const evening = { ...ON, in_min_mol: '1', max_minute: '1' };
    expect(outcome(sunset, 'pro', evening)).toBe('请选择补光开始方式');
    expect(outcome(sunset, 'pro', { ...evening, type: '0' })).toBe('请选择光照限制方式');
    expect(outcome(sunset, 'standard', evening)).not.toHaveProperty('type');
  });

  test('what belongs to the other choice', () => {
    // Settings of the indoor reading, stored before the weather station is chosen: pro removes
    // them, standard keeps them.
    const indoors = { type: '1', min_light: '5', max_light: '9' };
    expect(outcome(daytime, 'pro', STATION, indoors)).not.toHaveProperty('min_light');
    expect(outcome(daytime, 'standard', STATION, indoors)).toMatchObject({ min_light: '5' });
    const evening = {
      ...ON,
      type: '0',
      with_light_low: '0',
      in_min_mol: '1',
      max_minute: '1',
    } as const;
    expect(outcome(sunset, 'pro', evening, { in_min_lux: '5' })).not.toHaveProperty('in_min_lux');
    expect(outcome(sunset, 'standard', evening, { in_min_lux: '5' })).toMatchObject({
      in_min_lux: '5',
    });
  });

  test('a number below zero', () => {
    // Standard only asks for a number, so '-1' passes. Pro asks for one of at least 0, so '-1' is
    // reported like an empty field.
    const change = { ...STATION, swith_delay_minute: '-1' };
    expect(outcome(daytime, 'pro', change)).toBe('符合条件不能为空');
    expect(outcome(daytime, 'standard', change)).toMatchObject({ swith_delay_minute: '-1' });
  });
});

// The total grows with lux times time: 20000 lux for 2.5 hours is five times 10000 lux for one
// hour, and 5 × 0.648 = 3.24. Results are texts without trailing zeros.
test.each([
  [10000, 1, 0, '0.648'],
  [20000, 2, 30, '3.24'],
  [0, 1, 0, '0'],
])('%i lux for %i h %i min', (lux, hours, minutes, moles) => {
  expect(lightTotal(lux, hours, minutes)).toBe(moles);
});
