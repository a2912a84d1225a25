/*
 * Checks the path of a chart's readings with made-up months of one reading a minute. stretchOf
 * chooses rows and step, the values are cut to that stretch, and thinned and labelledRows must
 * then give lists of equal length, in which one index means the same point.
 */
import { expect, test } from 'vitest';
import { WHOLE, Zoom, average, labelledRows, stretchOf, thinned } from './thinning';

const MONTH = 31 * 1440;

test.each<[string, Zoom]>([
  ['the whole month', WHOLE],
  ['a part of it', [13.7, 86.1]],
])('a single peak and a single dip stay in sight in %s', (_, zoom) => {
  const values = new Float64Array(MONTH).fill(20);
  values.fill(NaN, 0, MONTH / 4);
  // Over the whole month a group has 45 rows, and the one from 19980 to 20024 holds both peak and
  // dip. It must give both, in this order.
  values[20_001] = 45;
  values[20_011] = -3;
  const stretch = stretchOf(MONTH, zoom);
  const points = thinned(values.subarray(stretch.from, stretch.to), stretch);
  expect(points.length).toBeLessThan(2010);
  expect(labelledRows(stretch)).toHaveLength(points.length);
  const [peak, dip] = [points.indexOf(45), points.indexOf(-3)];
  expect(peak).toBeGreaterThan(0);
  expect(dip).toBeGreaterThan(peak);
  expect(labelledRows(stretch)[peak]).toBeCloseTo(20_001, -2);
});

test('a day is drawn reading by reading when the user zooms into it', () => {
  const values = Float64Array.from({ length: MONTH }, (_, i) => i);
  // These are 1341 rows. The step of 2 becomes 1, and as each value is its own row number, points
  // and labels must be equal.
  const stretch = stretchOf(MONTH, [50, 53]);
  expect(thinned(values.subarray(stretch.from, stretch.to), stretch)).toEqual(
    labelledRows(stretch),
  );
  expect(stretch.to - stretch.from).toBeGreaterThan(1300);
});

test('a report of one row or none has its points, too', () => {
  expect(thinned(new Float64Array([7]), stretchOf(1, WHOLE))).toEqual([7]);
  expect(labelledRows(stretchOf(0, WHOLE))).toEqual([]);
});

test('the average leaves out what was not measured', () => {
  expect(average(new Float64Array([1, NaN, 3]))).toBe(2);
  expect(average(new Float64Array([NaN]))).toBeUndefined();
});
