import {
  CanvasElement,
  CanvasPageDefinition,
  ELEMENT,
  MemoryValues,
  Scalar,
  memoryKey,
  toNumber,
} from './screen-file';

/** Turns a page's elements into shapes, in pixels. Nothing here touches a canvas. */

export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type Shape =
  | ({ kind: 'fill'; color: string | undefined } & Rect)
  | ({ kind: 'picture'; name: string } & Rect)
  | { kind: 'text'; x: number; y: number; font: string; color: string | undefined; text: string };

export interface ClickZone extends Rect {
  acttype: string;
  ui: string;
  action: string;
  name: string;
}

export interface PageContent {
  values: MemoryValues;
  /** Display texts by variable name, for texts that begin with "@". */
  names: Readonly<Record<string, string>>;
}

/** The shapes in drawing order; `scale` is pixels for one unit of the definition. */
export function pageShapes(
  page: CanvasPageDefinition,
  scale: number,
  content: PageContent,
): Shape[] {
  return (page.element ?? []).flatMap((element) => elementShapes(element, scale, content));
}

function elementShapes(element: CanvasElement, scale: number, content: PageContent): Shape[] {
  switch (String(element.type)) {
    case ELEMENT.square:
      return [{ kind: 'fill', color: element.color, ...rectOf(element, scale) }];
    case ELEMENT.text:
      return textShape(element, scale, labelText(String(element.text ?? ''), content.names));
    case ELEMENT.value:
      return textShape(element, scale, valueText(element, content.values.get(memoryKey(element))));
    case ELEMENT.picture:
    case ELEMENT.valuePicture: {
      const name = pictureOf(element, content.values);
      return name ? [{ kind: 'picture', name, ...rectOf(element, scale) }] : [];
    }
    case ELEMENT.bar:
      return barShapes(element, scale, content.values.get(memoryKey(element)));
    default:
      return [];
  }
}

function rectOf(element: CanvasElement, scale: number): Rect {
  return {
    x: toNumber(element.x) * scale,
    y: toNumber(element.y) * scale,
    width: toNumber(element.width) * scale,
    height: toNumber(element.height) * scale,
  };
}

/**
 * Returns the row for a value. The rows stand in rising order, and a value between two keys takes the lower
 * one's row.
 */
export function pickRow<T>(
  rows: readonly T[],
  keyOf: (row: T) => Scalar,
  value: number,
): T | undefined {
  const next = rows.findIndex((row) => toNumber(keyOf(row)) >= value);
  if (next < 0) return rows.at(-1);
  const row = rows[next];
  return row && toNumber(keyOf(row)) === value ? row : rows[Math.max(0, next - 1)];
}

function labelText(text: string, names: Readonly<Record<string, string>>): string {
  return text.startsWith('@') ? (names[text.slice(1)] ?? '') : text;
}

/** The text of a live value; the element's own text while the device has sent none. */
export function valueText(element: CanvasElement, value: Scalar | undefined): string {
  if (value === undefined) return String(element.text ?? '');
  if (String(element.tranfer) === '1' && element.trfdata?.length) {
    return String(pickRow(element.trfdata, (row) => row.k, toNumber(value))?.v ?? '');
  }
  const { scale = '', decimal = '' } = element;
  const scaled = scale === '' || String(scale) === '1' ? value : toNumber(value) / toNumber(scale);
  if (decimal === '') return String(scaled);
  const digits = Math.min(100, Math.max(0, Math.trunc(toNumber(decimal)) || 0));
  return toNumber(scaled).toFixed(digits);
}

/** The picture that an element shows now, if any. */
function pictureOf(element: CanvasElement, values: MemoryValues): string | undefined {
  if (String(element.type) === ELEMENT.picture) return element.picName;
  const value = values.get(memoryKey(element));
  return value === undefined
    ? undefined
    : pickRow(element.items ?? [], (row) => row.value, toNumber(value))?.pic;
}

/** Every picture that the page may come to show. */
export function allPictures(page: CanvasPageDefinition): string[] {
  const names = (page.element ?? []).flatMap((element) => {
    if (String(element.type) === ELEMENT.picture) return [element.picName];
    return String(element.type) === ELEMENT.valuePicture
      ? (element.items ?? []).map((row) => row.pic)
      : [];
  });
  return [...new Set(names.filter((name) => !!name))] as string[];
}

/** The value, divided by the element's `scale`, is a percentage. More than 100 % fills beyond the bar. */
function barShapes(element: CanvasElement, scale: number, value: Scalar = ''): Shape[] {
  const { x, y, width, height } = rectOf(element, 1);
  const fill = (color: string | undefined, rect: Rect): Shape => ({
    kind: 'fill',
    color,
    x: rect.x * scale,
    y: rect.y * scale,
    width: rect.width * scale,
    height: rect.height * scale,
  });
  const shapes: Shape[] = [];
  if (String(element.nobackground) !== '1') {
    shapes.push(fill(element.basecolor, { x, y, width, height }));
  }
  if (value === '') return shapes;

  const level = toNumber(value) / (toNumber(element.scale ?? 1) || 1) / 100;
  const up = Math.floor(height * level);
  const levels: Record<string, Rect> = {
    '0': { x, y: y + height - up, width, height: up },
    '1': { x, y, width, height: height * level },
    '2': { x, y, width: width * level, height },
    '3': { x: x + width - width * level, y, width: width * level, height },
  };
  const rect = levels[String(element.direction)];
  if (rect) shapes.push(fill(element.color, rect));
  return shapes;
}

/** Estimates the width of a text. Screens are designed by this estimate, so no font is measured. */
function textUnits(text: string): number {
  let units = 0;
  for (let i = 0; i < text.length; i++) units += text.charCodeAt(i) < 256 ? 1 : 2;
  return units;
}

function textShape(element: CanvasElement, scale: number, text: string): Shape[] {
  const { x, y, width, height } = rectOf(element, scale);
  const size = Math.floor(toNumber(element.fontSize) * scale);
  const length = textUnits(text) * size;
  const starts: Record<string, number> = {
    '0': x + width / 2 - length / 4,
    '1': x,
    '2': x + width - length,
  };
  const start = starts[String(element.textAlign)];
  if (start === undefined || text === '') return [];
  const weight = String(element.fontBold) === '1' ? 'bold ' : '';
  const font = `${weight}${size}px ${element.fontName || 'sans-serif'}`;
  return [
    { kind: 'text', x: start, y: y + height / 2 + size / 4, font, color: element.fontColor, text },
  ];
}

/** Returns the areas in which a tap does something, in the order of their elements. */
export function clickZones(
  page: CanvasPageDefinition,
  scale: number,
  values: MemoryValues,
): ClickZone[] {
  return (page.element ?? []).flatMap((element) => {
    const isPicture = [ELEMENT.picture, ELEMENT.valuePicture].some(
      (t) => t === String(element.type),
    );
    if (!isPicture || String(element.clickable) !== '1') return [];
    if (!pictureOf(element, values)) return [];
    const { acttype = '0', ui = '', action = '', name = '' } = element;
    return [{ ...rectOf(element, scale), acttype: String(acttype), ui, action, name }];
  });
}

/** Returns the zone at a point, edges included. Where zones overlap, the earlier one takes the tap. */
export function zoneAt(zones: readonly ClickZone[], x: number, y: number): ClickZone | undefined {
  return zones.find(
    (zone) => zone.x <= x && x <= zone.x + zone.width && zone.y <= y && y <= zone.y + zone.height,
  );
}
