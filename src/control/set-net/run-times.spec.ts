import { expect, test } from 'vitest';
import { completeTimes, secondsText } from './run-times';

test.each([
  [
    ['30', ''],
    ['30', '30'],
  ],
  [
    ['0', '45'],
    ['45', '45'],
  ],
  [
    ['30', '45'],
    ['30', '45'],
  ],
  [
    ['0', ' '],
    ['', ''],
  ],
])('run times %j become %j', ([forward, back], [first, second]) => {
  expect(completeTimes({ forward: forward!, back: back! })).toEqual({
    forward: first,
    back: second,
  });
});

test('only seconds go out', () => {
  expect(['30', ' 4.50 ', '-3', 'x', '1e3', '9'.repeat(400)].map(secondsText)).toEqual([
    '30',
    '4.5',
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
});
