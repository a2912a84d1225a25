/** Times and dates stay the text that devices keep: no time zone ever touches them. */
export type TimeFormat = 'HH:mm' | 'HH:mm:ss' | 'yyyy-MM-dd' | 'yyyy-MM' | 'MM-dd';

export type TimePart = 'HH' | 'mm' | 'ss' | 'yyyy' | 'MM' | 'dd';

/** Stored times are read with or without seconds, whichever of the two formats is asked for. */
const TIME = /^(\d\d):(\d\d)(?::(\d\d))?$/;

const FORMS: Record<TimeFormat, RegExp> = {
  'HH:mm': TIME,
  'HH:mm:ss': TIME,
  'yyyy-MM-dd': /^(\d{4})-(\d\d)-(\d\d)$/,
  'yyyy-MM': /^(\d{4})-(\d\d)$/,
  'MM-dd': /^(\d\d)-(\d\d)$/,
};

export function partsOf(format: TimeFormat): TimePart[] {
  return format.split(/[:-]/) as TimePart[];
}

/** Returns the parts of a stored text, or undefined if the text does not fit the format. */
export function readParts(text: string, format: TimeFormat): string[] | undefined {
  const found = FORMS[format].exec(text.trim());
  return found ? partsOf(format).map((_, i) => found[i + 1] ?? '00') : undefined;
}

/** Puts a time or date together; a day that its month lacks becomes the month's last. */
export function joinParts(parts: readonly string[], format: TimeFormat): string {
  if (format === 'yyyy-MM') return parts.join('-');
  if (!format.endsWith('-dd')) return parts.join(':');
  const last = daysInMonth(parts, format);
  return parts
    .map((part, i) => (i === parts.length - 1 && Number(part) > last ? last : part))
    .join('-');
}

/** Returns 31 while the month is not known. Without a year February has its leap day. */
export function daysInMonth(parts: readonly string[], format: TimeFormat): number {
  const [year, month] = format === 'MM-dd' ? ['2020', parts[0]] : parts;
  return year && month ? new Date(Number(year), Number(month), 0).getDate() : 31;
}
