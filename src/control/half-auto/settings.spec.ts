/*
 * Tests the way from stored settings to an editable draft and back, with no controller involved.
 * The cases build a draft with draftFrom, change it as the screen would, and read the outcome from
 * settingsOf, which is either the settings or the entry to correct. The last test merges two
 * drafts that started from the same settings.
 */
import { expect, test } from 'vitest';
import {
  Draft,
  EMPTY_DRAFT,
  draftFrom,
  settingsOf,
  withCurtainSwitched,
  withEdits,
} from './settings';
import { TemporarySettings } from './temporary-control.service';

const STORED: TemporarySettings = {
  temperature: '255',
  humidity: '800',
  cancelTemperature: '-5',
  cancelHumidity: '50',
  fan1: '1',
  fan2: '0',
  fan3: '0',
  curton1: '0',
  curton2: '1',
  circle: '1',
  runSeconds: '30',
  breakSeconds: '60',
  innet: '5',
  outnet: 'A',
  side: 'Z',
  sky: '0',
  keepwarm: 'Z',
  keepwarm2: 'Z',
  ext1: 'Z',
  ext2: 'Z',
  spare1: 'Z',
  spare2: 'Z',
  spare3: 'Z',
};

const read = (changes: Partial<TemporarySettings> = {}) =>
  draftFrom({ ...STORED, ...changes }, EMPTY_DRAFT);

const typed = (entries: Partial<Draft['entries']>, draft = read()): Draft => ({
  ...draft,
  entries: { ...draft.entries, ...entries },
});

test('settings are shown in degrees and go back in tenths', () => {
  expect(read().entries).toMatchObject({ temperature: '25.5', cancelTemperature: '-0.5' });
  expect(settingsOf(read())).toEqual(STORED);
  expect(settingsOf(typed({ temperature: '30.1' }))).toMatchObject({ temperature: '301' });
});

// 25.55 would be 255.5 in tenths, which is no whole number. 999999999 has nine characters as typed
// but ten once it is scaled to 9999999990.
test.each(['', 'warm', '25.55', '1e3', '999999999'])(
  'a threshold of "%s" is refused',
  (temperature) => {
    expect(settingsOf(typed({ temperature }))).toEqual({ refused: 'temperature' });
  },
);

test('seconds count only with the loop fan', () => {
  expect(settingsOf(typed({ runSeconds: '-1' }))).toEqual({ refused: 'runSeconds' });
  // With the loop fan off, the empty entry goes out as "0" instead of being refused.
  const still = typed({ runSeconds: '' }, read({ circle: '0' }));
  expect(settingsOf(still)).toMatchObject({ runSeconds: '0', circle: '0' });
});

test('a curtain switched on again goes back to its last position', () => {
  const off = withCurtainSwitched(read(), 'outnet');
  expect(settingsOf(off)).toMatchObject({ outnet: 'Z' });
  expect(settingsOf(withCurtainSwitched(off, 'outnet'))).toMatchObject({ outnet: 'A' });
});

test('a curtain that is on without a position is refused', () => {
  // An empty code is not "Z", so the curtain counts as on, but it has no value to send.
  expect(settingsOf(read({ sky: '' }))).toEqual({ refused: 'position' });
});

test('what a colleague has changed meanwhile stays, unless it was edited here, too', () => {
  // Both sides changed the temperature, 300 there and 28 here: the edit made here wins and goes
  // out as 280.
  const theirs = read({ temperature: '300', humidity: '700', fan2: '1', side: '3' });
  const mine = withCurtainSwitched(typed({ temperature: '28' }), 'outnet');
  expect(settingsOf(withEdits(theirs, read(), mine))).toEqual({
    ...STORED,
    temperature: '280',
    humidity: '700',
    fan2: '1',
    side: '3',
    outnet: 'Z',
  });
});
