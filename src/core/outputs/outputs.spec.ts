/*
 * Checks the table of outputs against the switch codes built on it: first that places and names
 * are unique, then how one order is written, how stored text is made whole, and how position codes
 * and names are shown. The expected values are spelled out, so a changed table row fails here.
 */
import { expect, test } from 'vitest';
import {
  EMPTY_SWITCH_CODE,
  isSwitchedOn,
  orderFor,
  readSwitchCode,
  withOrder,
} from './device-switch-code';
import { isSpareName, nameAt } from './names';
import { CURTAINS, OUTPUTS, outputOf } from './outputs';
import { positionPercent } from './position-code';

test('every output has a place and a name of its own', () => {
  expect(new Set(OUTPUTS.map((output) => output.position)).size).toBe(27);
  // The comparator is needed because a plain `sort` compares as text and would put 10 before 2.
  expect(OUTPUTS.map((output) => output.nameIndex).sort((a, b) => a - b)).toEqual(
    Array.from({ length: 27 }, (_, index) => index),
  );
});

test('curtains by number: name, place in a switch code, motor, variable', () => {
  expect(CURTAINS.map((c) => [c.number, c.nameIndex, c.position, c.motor, c.memoryKey])).toEqual([
    [1, 9, 10, '1', '1.10'],
    [2, 10, 9, '0', '1.11'],
    [3, 11, 7, '4', '1.12'],
    [4, 12, 2, '2', '1.13'],
    [5, 13, 3, '3', '1.14'],
    [6, 14, 15, '5', '1.15'],
    [7, 15, 16, '6', '1.16'],
    [8, 16, 17, '7', '1.17'],
    [9, 24, 25, '8', '1.18'],
    [10, 25, 26, '9', '1.19'],
    [11, 26, 27, 'a', '1.20'],
  ]);
});

test('an order changes the place of its output alone', () => {
  const fan = withOrder(EMPTY_SWITCH_CODE, outputOf('fan1'), true);
  // `outnet` has place 10, so only the eleventh character turns from "Z" to "5"; the "1" of `fan1`
  // stays.
  expect(withOrder(fan, outputOf('outnet'), '5')).toBe('10ZZ000Z0Z50000ZZZ0000000ZZZ0000');
  expect(withOrder(fan, outputOf('fan1'), false)).toBe(EMPTY_SWITCH_CODE);
});

test('a stored code keeps what no control shows', () => {
  // Places 8 and 28 to 31 belong to no output. They hold "1" here where the empty code has "0", so
  // filling them from that code would show.
  const stored = '1013101A11Z1111ZA91010101Z051111';
  expect(readSwitchCode(stored)).toBe(stored);
  expect(isSwitchedOn(stored, outputOf('backup1'))).toBe(true);
  expect(orderFor(stored, outputOf('keepwarm'))).toBe('A');
});

test.each([
  ['no code', undefined, EMPTY_SWITCH_CODE],
  ['a short code', '11A', '11AZ000Z0ZZ0000ZZZ0000000ZZZ0000'],
  ['a switch with a position', 'Z' + EMPTY_SWITCH_CODE.slice(1), EMPTY_SWITCH_CODE],
])('%s is made whole', (_, stored, whole) => {
  expect(readSwitchCode(stored)).toBe(whole);
});

test('positions in percent', () => {
  expect((['Z', '0', '9', 'A'] as const).map(positionPercent)).toEqual([undefined, 0, 90, 100]);
});

test('an output without a name shows its number in the name file', () => {
  expect([nameAt(['外网'], 0), nameAt(['外网'], 1)]).toEqual(['外网', '#2']);
  expect(isSpareName('备用2')).toBe(true);
});
