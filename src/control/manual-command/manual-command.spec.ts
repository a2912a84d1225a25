import { afterEach, beforeEach, expect, test, vi } from 'vitest';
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
import { EveningRepeat } from './evening-repeat';
import { manualCommand } from './manual-command.texts';
import { handOperatedOnly } from './relay-rows';
import { RelayWishes, withWish, withWishes } from './relay-wishes';
import { zoneReadings } from './zone-readings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('from 18:00 the zone is asked every five seconds until it is told no more', async () => {
  const ask = vi.fn(async () => undefined);
  const repeat = new EveningRepeat({ ask, take: () => undefined, fail: () => undefined });
  vi.setSystemTime(new Date(2024, 4, 1, 17, 59));
  repeat.start();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).not.toHaveBeenCalled();

  repeat.start();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ask).toHaveBeenCalledTimes(2);
  repeat.stop();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ask).toHaveBeenCalledTimes(2);
});

test("a user's wishes leave the other relays alone, and no motor runs both ways", () => {
  const wish = (...taps: [RelayId, boolean][]) =>
    taps.reduce((wishes, [id, on]) => withWish(wishes, relayOf(id), on), {} as RelayWishes);
  const theirs = [relayOf('fan_1'), relayOf('top_curtain_off')].reduce(
    (states, relay) => withRelay(states, relay, true),
    ALL_RELAYS_OFF,
  );
  const onTheirs = (wishes: RelayWishes) =>
    RELAYS.filter(({ bank, bit }) => withWishes(theirs, wishes)[bank][bit]).map(({ id }) => id);

  expect(onTheirs(wish(['fan_2', true]))).toEqual(['fan_1', 'fan_2', 'top_curtain_off']);
  expect(onTheirs(wish(['top_curtain_on', true]))).toEqual(['fan_1', 'top_curtain_on']);
  // Opened by mistake, then closed, then neither
  const changedMind = wish(
    ['top_curtain_on', true],
    ['top_curtain_off', true],
    ['top_curtain_off', false],
  );
  expect(onTheirs(changedMind)).toEqual(['fan_1']);
});

test('watering valves and relays without a name are never switched on by hand', () => {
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
  expect(readings[0]!.value + readings[0]!.unit).toBe(shown);
});
