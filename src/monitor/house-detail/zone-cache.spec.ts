/*
 * Checks that a stored zone state is fresh for up to 30 seconds, and not when its time lies ahead
 * of the clock.
 */
import { expect, test } from 'vitest';
import { zoneCache } from './zone-cache';

const zone = { series: '10000001', serial: '1' };

test.each([
  [100_000, 130_000, true],
  [100_000, 130_001, false],
  [100_001, 100_000, false],
])('a state of %s is fresh at %s: %s', (time, now, fresh) => {
  zoneCache.store(zone, '00^', time);
  expect(zoneCache.isFresh(zone, now)).toBe(fresh);
});

test('a state that another page handed over is shown, but old', () => {
  // Without a time, at most the one left by the cases above is found, and that is long past.
  zoneCache.store(zone, '00^');
  expect([zoneCache.read(zone), zoneCache.isFresh(zone)]).toEqual(['00^', false]);
  expect(zoneCache.read({ ...zone, serial: '2' })).toBeUndefined();
});
