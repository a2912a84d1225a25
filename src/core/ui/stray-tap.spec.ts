import { expect, it } from 'vitest';
import { isStrayTap } from './stray-tap';

const tap = (timeStamp: number, clientX: number, meaning: string) =>
  isStrayTap({ timeStamp, clientX, clientY: 0 } as MouseEvent, meaning);

it('drops the second tap on a spot where another button has come', () => {
  expect(tap(1000, 50, 'modify')).toBe(false);
  expect(tap(1200, 55, 'delete')).toBe(true);
  expect(tap(1300, 55, 'modify')).toBe(false);
  expect(tap(1400, 200, 'delete')).toBe(false);
  expect(tap(2000, 200, 'add')).toBe(false);
});
