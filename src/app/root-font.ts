/** Pairs of a root font size in pixels and its divisor. The first pair whose size is reached counts. */
const DIVISORS = [
  [23.2, 2.3],
  [22.4, 2],
  [21.6, 1.9],
  [20.8, 1.8],
  [19.2, 1.5],
  [17.6, 1.3],
] as const;

/** Shrinks the enlarged root fonts of some web views, which would break the layout. Returns undefined for others. */
export function rescaledFont(font: number, clientWidth: number): number | undefined {
  if (font === clientWidth / 7.5) return undefined;
  const row = DIVISORS.find(([threshold]) => font >= threshold);
  return row && font / row[1];
}

export function rescaleRootFont(): void {
  const root = document.documentElement;
  const font = rescaledFont(parseFloat(getComputedStyle(root).fontSize), root.clientWidth);
  if (font !== undefined) root.setAttribute('style', `font-size: ${font}px !important`);
}
