/** From the largest: a root font of at least so many pixels is divided by so much. */
const DIVISORS = [
  [23.2, 2.3],
  [22.4, 2],
  [21.6, 1.9],
  [20.8, 1.8],
  [19.2, 1.5],
  [17.6, 1.3],
] as const;

/** Web views with enlarged system fonts would burst the pages' layouts; undefined leaves the font alone. */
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
