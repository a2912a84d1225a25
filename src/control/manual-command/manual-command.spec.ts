/*
 * Checks the parts of manual control that need neither page nor service: laying taps over the
 * relays of others, leaving out relays that are not run by hand, and turning raw readings into
 * text.
 */
import { expect, test } from 'vitest';
import { textsOf } from '@core/i18n/language';
import {
  ALL_RELAYS_OFF,
  RELAYS,
  RelayId,
  readSwitchStates,
  relayOf,
  switchStateString,
  withRelay,
} from '@core/outputs/relays';
import { manualCommand } from './manual-command.texts';
import { handOperatedOnly } from './relay-rows';
import { withTaps } from './relay-taps';
import { zoneReadings } from './zone-readings';

test("a user's taps leave the other relays alone, and no motor runs both ways", () => {
  const theirs = [relayOf('fan_1'), relayOf('top_curtain_off')].reduce(
    (states, relay) => withRelay(states, relay, true),
    ALL_RELAYS_OFF,
  );
  // The taps are applied in their order, but the ids come back in the order of RELAYS.
  const onTheirs = (...taps: [RelayId, boolean][]) => {
    const states = withTaps(
      theirs,
      taps.map(([id, on]) => ({ relay: relayOf(id), on })),
    );
    return RELAYS.filter(({ bank, bit }) => states[bank][bit]).map(({ id }) => id);
  };

  expect(onTheirs(['fan_2', true])).toEqual(['fan_1', 'fan_2', 'top_curtain_off']);
  // The two curtain relays drive one motor in opposite directions, so switching one on takes the
  // other off.
  expect(onTheirs(['top_curtain_on', true])).toEqual(['fan_1', 'top_curtain_on']);
  // Opened by mistake, then closed, then neither
  expect(
    onTheirs(['top_curtain_on', true], ['top_curtain_off', true], ['top_curtain_off', false]),
  ).toEqual(['fan_1']);
});

test('watering valves and relays without a name are never switched on by hand', () => {
  // Only name 25 holds the whole watering word; the single character in the others is not enough.
  // It belongs to the fourth water relay, hence the one "0" below.
  const names = Array.from({ length: 32 }, (_, index) => (index === 25 ? '浇水4' : '浇'));
  const on = readSwitchStates('1'.repeat(16), ALL_RELAYS_OFF.water);
  const left = handOperatedOnly({ ...ALL_RELAYS_OFF, water: on }, names);
  expect(switchStateString(left.water)).toBe('1110111111111111');
});

test.each([
  ['235', '23.5℃'],
  ['230', '23℃'],
  ['-15', '-1.5℃'],
  ['', '0℃'],
  ['65535', '故障'],
])('a temperature of "%s" shows as %s', (temprature, shown) => {
  const readings = zoneReadings({ temprature, wet: '', light: '' }, textsOf(manualCommand));
  // Value and unit are joined because a fault must show without a unit.
  expect(readings[0]!.value + readings[0]!.unit).toBe(shown);
});
