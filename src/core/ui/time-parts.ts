/** Times and dates stay the text that devices keep: no time zone ever touches them. */
export type TimeFormat = 'HH:mm' | 'HH:mm:ss' | 'yyyy-MM-dd';

export type TimePart = 'HH' | 'mm' | 'ss' | 'yyyy' | 'MM' | 'dd';

export function partsOf(format: TimeFormat): TimePart[] {
  return format.split(/[:-]/) as TimePart[];
}

/** The parts of a stored text; undefined when it is no such time. Seconds may be more or fewer. */
export function readParts(text: string, format: TimeFormat): string[] | undefined {
  const isDate = format === 'yyyy-MM-dd';
  const found = (isDate ? /^(\d{4})-(\d\d)-(\d\d)$/ : /^(\d\d):(\d\d)(?::(\d\d))?$/).exec(
    text.trim(),
  );
  return found ? partsOf(format).map((_, i) => found[i + 1] ?? '00') : undefined;
}

/** Puts a time or date together; a day that its month lacks becomes the month's last. */
export function joinParts(parts: readonly string[], format: TimeFormat): string {
  if (format !== 'yyyy-MM-dd') return parts.join(':');
  const [year = '', month = '', day = ''] = parts;
  const last = new Date(Number(year), Number(month), 0).getDate();
  return [year, month, Number(day) > last ? String(last) : day].join('-');
}
