/*
 * Checks that outputSeries keeps line names unique when outputs share a name with each other or
 * with a sensor, and gives no lines without names.
 */
import { expect, test } from 'vitest';
import { SENSORS, outputSeries } from './daily-series';

test('each line has a name of its own, whatever the site calls its outputs', () => {
  // Place 8 takes the name of the CO2 sensor, so relay 9, counted from one, must get a suffix.
  const names = Array.from({ length: 32 }, (_, i) => (i === 8 ? '二氧化碳' : '备用'));
  const { curtains, relays } = outputSeries(names, names);
  const all = [...Object.values(SENSORS), ...curtains, ...relays];
  // Sensors, curtains and relays: 57 lines, so 57 different names.
  expect(new Set(all.map(({ name }) => name)).size).toBe(13 + 12 + 32);
  expect(relays[8]).toMatchObject({ label: '二氧化碳', name: '二氧化碳 (开关9)' });
  expect(outputSeries([], [])).toEqual({ curtains: [], relays: [] });
});
