/*
 * Runs taps with made-up times and places through the guards, which remember the last accepted tap
 * between calls, so the order of the taps and the growing times matter across both tests.
 */
import { expect, it } from 'vitest';
import { isSecondTap, isStrayTap } from './stray-tap';

/**
 * `detail` stays undefined rather than 0, so these events don't count as clicks by keyboard.
 */
const at = (timeStamp: number, clientX: number) =>
  ({ timeStamp, clientX, clientY: 0 }) as MouseEvent;
const tap = (time: number, x: number, meaning: string) => isStrayTap(at(time, x), meaning);

it('drops the second tap on a spot where another button has come', () => {
  expect(tap(1000, 50, 'modify')).toBe(false);
  expect(tap(1200, 55, 'delete')).toBe(true);
  expect(tap(1300, 55, 'modify')).toBe(false);
  expect(tap(1400, 200, 'delete')).toBe(false);
  expect(tap(2000, 200, 'add')).toBe(false);
});

it('takes a double tap for one, but not two taps on neighbouring buttons', () => {
  expect(isSecondTap(at(5000, 50))).toBe(false);
  expect(isSecondTap(at(5150, 52))).toBe(true);
  expect(isSecondTap(at(5300, 120))).toBe(false);
  expect(isSecondTap(at(5900, 120))).toBe(false);
});
