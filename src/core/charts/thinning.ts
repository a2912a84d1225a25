/**
 * Reports have many times more readings than a chart has pixels. They are thinned so that every peak and every
 * dip stays.
 */

/** Number of groups of rows side by side, each about as wide as a pixel of a large screen */
const GROUPS = 1000;
export const PHONE_GROUPS = 500;

/** The part of a report that a chart shows, in percent of its rows */
export type Zoom = readonly [start: number, end: number];

export const WHOLE: Zoom = [0, 100];

/** The rows `from` up to but not including `to`, in groups of `step` */
export interface Stretch {
  readonly from: number;
  readonly to: number;
  readonly step: number;
}

export function stretchOf(rowCount: number, [start, end]: Zoom, groups = GROUPS): Stretch {
  const last = Math.max(0, rowCount - 1);
  const from = Math.floor((last * start) / 100);
  const to = Math.min(rowCount, Math.ceil((last * end) / 100) + 1);
  const step = Math.ceil((to - from) / groups);
  // A group of two would be drawn as its two rows anyway.
  if (step <= 2) return { from, to, step: 1 };
  // Groups begin at multiples of their size, so that lines keep their shapes while the user drags the chart.
  return { from: from - (from % step), to, step };
}

/** The rows whose labels stand on the axis: each row, or two for each group. */
export function labelledRows({ from, to, step }: Stretch): number[] {
  if (step === 1) return Array.from({ length: to - from }, (_, i) => from + i);
  const rows: number[] = [];
  for (let row = from; row < to; row += step) {
    rows.push(row, Math.min(row + (step >> 1), to - 1));
  }
  return rows;
}

/**
 * Returns the values of the labelled rows. `values` are those of the whole stretch: each group gives its least
 * and its greatest, in the order in which they stand.
 */
export function thinned(values: Float64Array, { step }: Stretch): number[] {
  if (step === 1) return Array.from(values);
  const points: number[] = [];
  for (let row = 0; row < values.length; row += step) {
    let least = row;
    let greatest = row;
    for (let i = row; i < Math.min(row + step, values.length); i++) {
      if (isNaN(values[least]!) || values[i]! < values[least]!) least = i;
      if (isNaN(values[greatest]!) || values[i]! > values[greatest]!) greatest = i;
    }
    points.push(values[Math.min(least, greatest)]!, values[Math.max(least, greatest)]!);
  }
  return points;
}

/** The mean of all values that are there. */
export function average(values: Float64Array): number | undefined {
  let sum = 0;
  let count = 0;
  // Twice as fast as "for of", with half a million values to draw.
  for (let i = 0; i < values.length; i++) {
    if (isNaN(values[i]!)) continue;
    sum += values[i]!;
    count++;
  }
  return count > 0 ? sum / count : undefined;
}
