/*
 * Checks `rescaledFont` at the edges of its table: 17.5 lies below the lowest threshold and 17.6
 * exactly on it.
 */
import { expect, test } from 'vitest';
import { rescaledFont } from './root-font';

test.each([
  [12, undefined],
  [17.5, undefined],
  [17.6, 17.6 / 1.3],
  [22.4, 11.2],
  [24, 24 / 2.3],
])('a root font of %s px becomes %s', (font, rescaled) => {
  expect(rescaledFont(font, 1000)).toBe(rescaled);
});

// 375 / 7.5 is 50, so the width check returns before the table would divide by 2.3.
test('a root font that already suits the width stays', () => {
  expect(rescaledFont(50, 375)).toBeUndefined();
});
