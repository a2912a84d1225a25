/*
 * Pins down three rules for heating nodes: when two addresses collide, which column settles the
 * control mode, and the order of the table.
 */
import { expect, it } from 'vitest';
import {
  EMPTY_NODE,
  HeatingCurveRow,
  controlModeFault,
  isAddressTaken,
  sortedCurve,
  withCurve,
} from './heating';

it.each([
  ['1', '01', true],
  ['1', ' 1.0 ', true],
  ['A1', 'a1', false],
  ['', '', false],
])('nodes at the addresses %j and %j collide: %s', (first, second, collide) => {
  const nodes = [first, second].map((address) => ({ ...EMPTY_NODE, address }));
  expect(isAddressTaken({ targetTemperatureC: '', nodes }, 1)).toBe(collide);
});

/**
 * Fills one column from the top row down; rows without a value get '' there.
 */
const rows = (column: keyof HeatingCurveRow, ...values: string[]) =>
  EMPTY_NODE.curve.map((row, i) => ({ ...row, [column]: values[i] ?? '' }));

it('goes by the column that holds values', () => {
  const chosen = { ...EMPTY_NODE, controlMode: 'opening' as const };
  // A temperature difference belongs to neither column, so the column in use stays '' and the
  // hand-picked mode survives.
  const compared = withCurve(chosen, rows('temperatureDifferenceC', '5'));
  expect(compared.controlMode).toBe('opening');
  const filled = withCurve(compared, rows('waterTemperatureC', '', '45'));
  expect(filled.controlMode).toBe('waterTemperature');
  expect(controlModeFault(filled, 'opening')).toBe('请先清空水温数据再选择开度');
  expect(withCurve(filled, EMPTY_NODE.curve).controlMode).toBe('');
});

it('sorts its table by temperature difference, rows whole', () => {
  // The openings 0 to 4 tag the rows, showing that the two rows at 2 keep their order: 0 before 4.
  const curve = rows('temperatureDifferenceC', '2', '', 'abc', '5', '2').map((row, i) => ({
    ...row,
    openingPercent: String(i),
  }));
  const order = sortedCurve(curve).map((row) => row.openingPercent);
  expect(order).toEqual(['3', '0', '4', '2', '1']);
});
