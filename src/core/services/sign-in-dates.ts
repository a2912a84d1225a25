/** Returns a day as a number that grows with time: year, month counted from zero, day. */
function numberOf(year: number, month: number, day: number): number {
  return year * 10_000 + month * 100 + day;
}

export function dayNumber(date: Date): number {
  return numberOf(date.getFullYear(), date.getMonth(), date.getDate());
}

export function inDays(date: Date, days: number): number {
  return dayNumber(new Date(date.getFullYear(), date.getMonth(), date.getDate() + days));
}

/** Keeps the day of the month even where the next month is shorter: the number only serves to compare days. */
export function sameDayNextMonth(date: Date): number {
  const next = new Date(date.getFullYear(), date.getMonth() + 1, 1);
  return numberOf(next.getFullYear(), next.getMonth(), date.getDate());
}
