import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { textsOf } from '@core/i18n/language';
import { ALL_RELAYS_OFF, readSwitchStates, switchStateString } from '@core/outputs/relays';
import { EveningRepeat } from './evening-repeat';
import { manualCommand } from './manual-command.texts';
import { handOperatedOnly } from './relay-rows';
import { zoneReadings } from './zone-readings';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('from 18:00 a command is repeated every five seconds until it is stopped', async () => {
  const repeat = new EveningRepeat();
  const send = vi.fn(async () => undefined);
  vi.setSystemTime(new Date(2024, 4, 1, 17, 59));
  repeat.start(send);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(send).not.toHaveBeenCalled();

  repeat.start(send);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(send).toHaveBeenCalledTimes(2);
  repeat.stop();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(send).toHaveBeenCalledTimes(2);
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
