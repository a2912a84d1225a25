import { parseNumber } from '../numbers';

/** A device's description of its own screens. Its numbers may stand there as texts. */

export type Scalar = string | number;

export interface ScreenFile {
  titlename?: string;
  list: ScreenEntry[];
}

interface ScreenEntry {
  /** "1" is a drawn page, "3" a web page in a frame. Machines have further types. */
  type: string;
  id?: string;
  /** The drawn page's definition or the web page's address. */
  json?: CanvasPageDefinition | string;
  /** Height of the frame, in hundredths of the window's width. */
  height?: Scalar;
}

export interface CanvasPageDefinition {
  /** The size in which the elements are placed. */
  base: { width: Scalar; height: Scalar; color?: string };
  /** The elements in drawing order: later ones cover earlier ones. */
  element?: CanvasElement[];
}

export const ELEMENT = {
  square: '0',
  picture: '1',
  text: '2',
  value: '3',
  valuePicture: '4',
  bar: '5',
  /** Nothing is drawn for a meter, but the device is asked for its value. */
  meter: '6',
} as const;

export interface CanvasElement {
  type?: Scalar;
  x?: Scalar;
  y?: Scalar;
  width?: Scalar;
  height?: Scalar;
  color?: string;
  picName?: string;
  clickable?: Scalar;
  /** "1" opens the page `ui`; anything else sends the command `action`. */
  acttype?: Scalar;
  ui?: string;
  action?: string;
  name?: string;
  text?: Scalar;
  fontSize?: Scalar;
  fontColor?: string;
  fontName?: string;
  fontBold?: Scalar;
  /** "0" centred, "1" left, "2" right; without it no text is drawn. */
  textAlign?: Scalar;
  zone?: Scalar;
  address?: Scalar;
  offset?: Scalar;
  scale?: Scalar;
  decimal?: Scalar;
  tranfer?: Scalar;
  trfdata?: { k: Scalar; v: string }[];
  items?: { value: Scalar; pic: string }[];
  direction?: Scalar;
  basecolor?: string;
  nobackground?: Scalar;
}

/** Values by memory key, such as "1.31" or "8.48.3". */
export type MemoryValues = ReadonlyMap<string, Scalar | undefined>;

/** Throws on a text that describes no screens. */
export function readScreenFile(text: string): ScreenFile {
  const file: unknown = JSON.parse(text);
  if (typeof file !== 'object' || file === null || !('list' in file) || !Array.isArray(file.list)) {
    throw new Error('no screen list');
  }
  return file as ScreenFile;
}

/** The drawn page of an entry; undefined for entries of other kinds. */
export function canvasPageOf(entry: ScreenEntry): CanvasPageDefinition | undefined {
  return String(entry.type) === '1' && typeof entry.json === 'object' ? entry.json : undefined;
}

/**
 * Returns the address of a web page, or '' for other entries. Editors write "#" in place of "&", which would
 * end a value in device files.
 */
export function frameAddressOf(entry: ScreenEntry): string {
  return String(entry.type) === '3' && typeof entry.json === 'string'
    ? entry.json.replaceAll('#', '&')
    : '';
}

/** Each part stays as written: "1.031" is another variable than "1.31". */
export function memoryKey({ zone, address, offset }: CanvasElement): string {
  const short = toNumber(offset) < 0;
  return short ? `${zone}.${address}` : `${zone}.${address}.${offset}`;
}

/** The variables that a page shows, each once. */
export function memoryKeys(page: CanvasPageDefinition): string[] {
  const variable: string[] = [ELEMENT.value, ELEMENT.valuePicture, ELEMENT.bar, ELEMENT.meter];
  const shown = (page.element ?? []).filter((element) => variable.includes(String(element.type)));
  return [...new Set(shown.map(memoryKey))];
}

/** Reads a number. An empty text counts as 0; a missing value or any other text gives NaN. */
export function toNumber(value: Scalar | null | undefined): number {
  if (typeof value === 'number') return value;
  if (value === undefined || value === null) return NaN;
  return value.trim() === '' ? 0 : (parseNumber(value) ?? NaN);
}
