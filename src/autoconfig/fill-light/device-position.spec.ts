/*
 * Checks which values pass as a position and that the map box is cut off at the edges of the
 * globe.
 */
import { expect, test } from 'vitest';
import { asPosition, mapAddress } from './device-position';

test('the map ends where the earth does', () => {
  const address = new URL(mapAddress({ latitude: 90, longitude: -180 }));
  // 90 + 0.01 is cut to 90 and -180 - 0.01 to -180.
  expect(address.search).toBe('?bbox=-180%2C89.99%2C-179.99%2C90&layer=mapnik&marker=90%2C-180');
});

test('only numbers on earth are a position', () => {
  expect(asPosition({ latitude: 0, longitude: 0 })).toEqual({ latitude: 0, longitude: 0 });
  expect(asPosition({ latitude: '1', longitude: 0 })).toBeUndefined();
  expect(asPosition({ latitude: 90.1, longitude: 0 })).toBeUndefined();
  expect(asPosition({ latitude: NaN, longitude: 0 })).toBeUndefined();
});
