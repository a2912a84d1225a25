/** Local dates and times as devices write them; never shifted by a time zone. */

const two = (value: number) => String(value).padStart(2, '0');

/** `yyyyMMdd` */
export function dayText(date: Date): string {
  return `${date.getFullYear()}${two(date.getMonth() + 1)}${two(date.getDate())}`;
}

/** `yyyy-MM-dd` */
export function dateText(date: Date): string {
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
}

/** `HH:mm` */
export function timeText(date: Date): string {
  return `${two(date.getHours())}:${two(date.getMinutes())}`;
}
