/** Days as numbers that grow with time: year, month counted from zero, day. */
function numberOf(year: number, month: number, day: number): number {
  return year * 10_000 + month * 100 + day;
}

export function dayNumber(date: Date): number {
  return numberOf(date.getFullYear(), date.getMonth(), date.getDate());
}

export function inDays(date: Date, days: number): number {
  return dayNumber(new Date(date.getFullYear(), date.getMonth(), date.getDate() + days));
}

/** The day stays even where the next month is shorter: only its place in the order counts. */
export function sameDayNextMonth(date: Date): number {
  const next = new Date(date.getFullYear(), date.getMonth() + 1, 1);
  return numberOf(next.getFullYear(), next.getMonth(), date.getDate());
}
