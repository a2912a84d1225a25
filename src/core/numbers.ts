/** Numbers as the devices keep them: decimal text, scaled to whole steps. */

/** Returns a typed number, or undefined when the text is anything else than one number. */
export function parseNumber(text: string | number | null | undefined): number | undefined {
  const trimmed = String(text ?? '').trim();
  if (!/^[+-]?(\d+\.?\d*|\.\d+)$/.test(trimmed)) return undefined;
  const value = Number(trimmed);
  // Hundreds of digits would reach the devices as "∞".
  return Number.isFinite(value) ? value : undefined;
}

const LONGEST = 9;

/** True for an empty text and for a number that fits into a message. A longer one would be cut to another value. */
export function isSendable(text: string): boolean {
  return text === '' || (text.length <= LONGEST && parseNumber(text) !== undefined);
}

/** 0.07 becomes "7" at a scale of 100, never "7.000000000000001". Returns undefined for anything but a number. */
export function toScaled(
  text: string | number | null | undefined,
  scale: number,
): string | undefined {
  const value = parseNumber(text);
  return value === undefined ? undefined : plain(value * scale);
}

/** Like `toScaled`, but rounded down: 26.35 becomes "263" at a scale of 10, -0.05 becomes "-1". */
export function toWholeScaled(
  text: string | number | null | undefined,
  scale: number,
): string | undefined {
  const value = parseNumber(text);
  return value === undefined ? undefined : plain(Math.floor(withoutNoise(value * scale)));
}

/** "255" becomes "25.5" at a scale of 10. Returns an empty text for anything but a number. */
export function fromScaled(text: string | number | null | undefined, scale: number): string {
  const value = parseNumber(text);
  return value === undefined ? '' : plain(value / scale);
}

const decimals = new Intl.NumberFormat('en', { useGrouping: false, maximumFractionDigits: 12 });

/** Removes the noise of binary fractions: 0.1 + 0.2 is 0.3, not 0.30000000000000004. */
export function withoutNoise(value: number): number {
  return Number(value.toPrecision(12));
}

/** Writes a number without noise, exponent or a negative zero. */
function plain(value: number): string {
  const rounded = withoutNoise(value);
  return decimals.format(Object.is(rounded, -0) ? 0 : rounded);
}

/** Checks of typed settings: digits with an optional decimal part, never a sign or an exponent. */
export const NumberValidator = {
  isNumeric(value: string | number): boolean {
    return /^\d+(\.\d+)?$/.test(String(value));
  },
  isIntegerWithinMaxMin(
    value: string | number | null | undefined,
    min: number,
    max: number,
  ): boolean {
    if (value === null || value === undefined || !NumberValidator.isNumeric(value)) return false;
    const number = Number(value);
    return number >= min && number <= max && Number.isInteger(number);
  },
};
