/** Where a curtain shall go: "Z" leaves it alone, "0" to "9" are tenths of its travel, "A" is all of it. */
export const POSITION_CODES = ['Z', '0', '1', '2', '3', '4', '5', '6', '7', '8', '9', 'A'] as const;

export type PositionCode = (typeof POSITION_CODES)[number];

export function isPositionCode(text: string): text is PositionCode {
  return (POSITION_CODES as readonly string[]).includes(text);
}

/** Percent of travel; undefined for a curtain that is left alone. */
export function positionPercent(code: PositionCode): number | undefined {
  return code === 'Z' ? undefined : (POSITION_CODES.indexOf(code) - 1) * 10;
}
