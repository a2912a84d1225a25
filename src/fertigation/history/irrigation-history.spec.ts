/*
 * Pins down how the machine's raw answers are split into valves and irrigations, and how their
 * dates are displayed.
 */
import { expect, test } from 'vitest';
import { longDate, readHistoryValves, readIrrigations, shortDate } from './irrigation-history';

// The first three characters are the head, so `4591|*总阀` yields id `1`; the closing `^` leaves an
// empty row, which is skipped.
test('valves are listed without the gaps between them', () => {
  expect(readHistoryValves('4591|*总阀^2|东1^')).toEqual([
    { id: '1', name: '*总阀' },
    { id: '2', name: '东1' },
  ]);
});

test('irrigations are read up to the first broken one', () => {
  const { rows, isWhole } = readIrrigations(
    '4602|东1|20200319 10:20:30|1|600|120|1500|65|0^^2|东1|20200320^broken^2|东1|20200321',
  );
  // `broken` has one field where at least three are needed, so the sound row behind it is not read
  // either.
  expect(isWhole).toBe(false);
  expect(rows.map(shortDate)).toEqual(['0319\n10:20', '0320\n']);
  expect(longDate(rows[0]!)).toBe('20200319\n10:20:30');
  expect(rows[0]).toMatchObject({ seconds: '600', litres: '120', ph: '65', isAutomatic: true });
  expect(rows[1]).toMatchObject({ seconds: '', isAutomatic: false });
  // A head without rows is a whole answer, not a broken one.
  expect(readIrrigations('460')).toEqual({ rows: [], isWhole: true });
});
