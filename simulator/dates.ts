/**
 * Converts between dates and the fixed-width texts that messages and files use, in local time
 * throughout. The padding keeps day texts comparable as plain strings.
 */
const two = (value: number) => String(value).padStart(2, '0');

/** 20240501 */
export function dayText(date: Date): string {
  return `${date.getFullYear()}${two(date.getMonth() + 1)}${two(date.getDate())}`;
}

/** 08:30:00 */
export function timeText(date: Date): string {
  return `${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`;
}

/** 20240501 08:30:00 */
export function momentText(date: Date): string {
  return `${dayText(date)} ${timeText(date)}`;
}

/** The moment in a day written as 20240501; undefined when there is no such day. */
export function dayStart(text: string): Date | undefined {
  const [, year, month, day] = /^(\d{4})(\d{2})(\d{2})$/.exec(text) ?? [];
  const date = new Date(Number(year), Number(month) - 1, Number(day));
  // Date rolls impossible days over: 20240230 becomes 1 March, whose text differs, so the result
  // is undefined.
  return dayText(date) === text ? date : undefined;
}

/**
 * Counts calendar days, so a clock change cannot shift the result: 20260131 plus 1 is 20260201. An
 * unreadable day comes back unchanged.
 */
export function addDays(day: string, days: number): string {
  const start = dayStart(day);
  if (!start) return day;
  return dayText(new Date(start.getFullYear(), start.getMonth(), start.getDate() + days));
}

export function addSeconds(date: Date, seconds: number): Date {
  return new Date(date.getTime() + seconds * 1000);
}
