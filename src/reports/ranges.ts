import { dayText } from '@core/dates';

/**
 * The days of a range of `yyyy-MM-dd`, as `yyyyMMdd`; without a start its end alone. A range of several
 * days is read up to the day after it.
 */
export function daysOf(start: string, end: string): string[] {
  const [first, last] = inOrder(start, end);
  if (first === last) return [digits(first)];
  const [year, month, day] = first.split('-').map(Number) as [number, number, number];
  const days: string[] = [];
  let next = digits(first);
  while (next <= digits(last)) {
    days.push(next);
    next = dayText(new Date(year, month - 1, day + days.length));
  }
  return [...days, next];
}

/** The months of a range of `yyyy-MM`, as `yyyyMM`; without a start its end alone. */
export function monthsOf(start: string, end: string): string[] {
  const [first, last] = inOrder(start, end).map(digits) as [string, string];
  const months: string[] = [];
  for (let month = first; month <= last; month = monthAfter(month)) months.push(month);
  return months;
}

function monthAfter(month: string): string {
  return String(month.endsWith('12') ? Number(month) + 89 : Number(month) + 1);
}

function inOrder(start: string, end: string): [string, string] {
  if (start === '') return [end, end];
  return start < end ? [start, end] : [end, start];
}

function digits(text: string): string {
  return text.replaceAll('-', '');
}

/** Some days or months out of a list, those that follow each other as a range. */
export function inRanges(some: ReadonlySet<string>, all: readonly string[]): string {
  const ranges: string[][] = [];
  all.forEach((one, i) => {
    if (!some.has(one)) return;
    if (i > 0 && some.has(all[i - 1]!)) ranges.at(-1)!.push(one);
    else ranges.push([one]);
  });
  return ranges
    .map((range) => (range.length > 1 ? `${range[0]}–${range.at(-1)}` : range[0]))
    .join(' ');
}
