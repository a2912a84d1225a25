/*
 * Checks that reading a text and joining its parts again gives the asked format, with missing
 * seconds as 00 and days beyond the month's end cut to its last.
 */
import { expect, it } from 'vitest';
import { TimeFormat, joinParts, readParts } from './time-parts';

it.each<[string, TimeFormat, string | undefined]>([
  ['08:30', 'HH:mm', '08:30'],
  ['08:30:45', 'HH:mm', '08:30'],
  ['08:30', 'HH:mm:ss', '08:30:00'],
  ['2024-02-31', 'yyyy-MM-dd', '2024-02-29'],
  ['2023-12-31', 'yyyy-MM-dd', '2023-12-31'],
  ['2023-12', 'yyyy-MM', '2023-12'],
  ['02-30', 'MM-dd', '02-29'],
  ['undefined', 'HH:mm', undefined],
  ['', 'yyyy-MM-dd', undefined],
])('%j as %s is %j', (text, format, expected) => {
  const parts = readParts(text, format);
  expect(parts && joinParts(parts, format)).toBe(expected);
});
