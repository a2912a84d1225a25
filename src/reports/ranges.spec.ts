/*
 * Pins the lists of days and months that a range gives, with ends in either order.
 */
import { expect, test } from 'vitest';
import { daysOf, monthsOf } from './ranges';

// Reversed ends are swapped, and a range of several days gets one more: 2024-03-01 to 2024-02-28
// ends with 20240302.
test.each([
  ['', '2024-03-03', '20240303'],
  ['2024-03-03', '2024-03-03', '20240303'],
  ['2024-03-01', '2024-03-03', '20240301 20240302 20240303 20240304'],
  ['2024-03-01', '2024-02-28', '20240228 20240229 20240301 20240302'],
  ['2023-12-31', '2024-01-01', '20231231 20240101 20240102'],
])('the days from "%s" to %s', (start, end, days) => {
  expect(daysOf(start, end).join(' ')).toBe(days);
});

// Over the new year 89 is added: 202312 becomes 202401.
test.each([
  ['', '2024-10', '202410'],
  ['2024-02', '2023-09', '202309 202310 202311 202312 202401 202402'],
])('the months from "%s" to %s', (start, end, months) => {
  expect(monthsOf(start, end).join(' ')).toBe(months);
});
