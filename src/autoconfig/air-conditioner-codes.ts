/** What the stored codes of infrared air conditioners mean. They count from 0. */
export const AC_MODES = ['自动', '制冷', '制热', '除湿', '送风'];
export const WIND_SPEEDS = ['自动', '低', '中', '高'];

/** What a code means, behind `before`; nothing for a code that no text stands for. */
export function wordOf(texts: readonly string[], code: string, before = ''): string {
  const choice = numbered(texts).find(({ value }) => value === code);
  return choice ? before + choice.text : '';
}

/** Choices for a code that is the place in a list of texts. */
export function numbered(texts: readonly string[]) {
  return texts.map((text, place) => ({ value: String(place), text }));
}
