import { breaksCaretText, plainValue } from '@core/codec/caret-text';
import { CutReply } from '@core/failure';
import { fromScaled, parseNumber, toScaled, toWholeScaled } from '@core/numbers';
import { Choice } from '@core/ui/choice.component';

/** A form that a device describes in a file of its own. */
export interface FormDescription {
  readonly head: string;
  /** Stands above the fields, and names the command by which the values are set. */
  readonly basename: string;
  /**
   * True when the values go straight into the device's memory, false when they go into the file that the device
   * starts with.
   */
  readonly isCommand: boolean;
  readonly base: readonly FormField[];
}

interface FormField {
  /** The field's key in the file of values, or the memory variable that it sets. */
  readonly field: string;
  readonly disc: string;
  readonly kind: 'text' | 'number' | 'choice' | 'label';
  /** What the field shows until the device's stored value is known. */
  readonly value: string;
  readonly option: readonly Choice[];
  readonly minlen: number | undefined;
  readonly maxlen: number | undefined;
  readonly placehold: string;
  /** Stored value = shown value × scale; undefined when the two are the same. */
  readonly scale: number | undefined;
}

const KINDS: Record<string, FormField['kind']> = { 0: 'text', 1: 'number', 2: 'choice' };

type Json = Readonly<Record<string, unknown>>;

/** Throws for a text that is no description. */
export function readDescription(text: string): FormDescription {
  const file: unknown = JSON.parse(text);
  if (!isObject(file)) throw new CutReply();
  return {
    head: textOf(file['head']),
    basename: textOf(file['basename']),
    isCommand: textOf(file['runtype']) === '1',
    base: objectsOf(file['base']).map(readField),
  };
}

function readField(field: Json): FormField {
  const scale = parseNumber(textOf(field['scale']));
  return {
    field: textOf(field['field']),
    disc: textOf(field['disc']),
    kind: KINDS[textOf(field['type'])] ?? 'label',
    value: textOf(field['value']),
    option: objectsOf(field['option']).map(({ value, display }) => ({
      value: textOf(value),
      text: textOf(display),
    })),
    minlen: parseNumber(textOf(field['minlen'])),
    maxlen: parseNumber(textOf(field['maxlen'])),
    placehold: textOf(field['placehold']),
    // Nothing can be divided by 0: such a scale counts as none.
    scale: scale || undefined,
  };
}

/** A field with what stands in it. */
export interface FilledField extends FormField {
  readonly shown: string;
  /**
   * The value as the device has it, remarks included. Undefined once the user has changed the field, or if the
   * device has none.
   */
  readonly stored: string | undefined;
}

export function fillFields(
  base: readonly FormField[],
  values: ReadonlyMap<string, string>,
): FilledField[] {
  return base.map((field) => {
    const stored = values.get(field.field);
    const shown = stored === undefined ? field.value : shownOf(field, plainValue(stored));
    return { ...field, stored, shown };
  });
}

function shownOf({ scale }: FormField, stored: string): string {
  if (scale === undefined || scale === 1) return stored;
  if (stored === '') return '0';
  return fromScaled(stored, scale) || stored;
}

export function withEntry(
  fields: readonly FilledField[],
  place: number,
  shown: string,
): FilledField[] {
  return fields.map((field, i) => (i === place ? { ...field, shown, stored: undefined } : field));
}

/**
 * Puts what was typed since `before` over the values that the device has now. `clashes` names the typed fields
 * that somebody else has changed, too.
 */
export function withTypedValues(
  present: ReadonlyMap<string, string>,
  before: ReadonlyMap<string, string>,
  fields: readonly FilledField[],
): { fields: FilledField[]; clashes: string[] } {
  const clashes: string[] = [];
  const merged = fillFields(fields, present).map((now, i) => {
    const field = fields[i]!;
    const old = before.get(field.field);
    // A field that the device has no value for shows the form's own value until somebody types.
    const isTyped =
      field.stored === undefined && (old !== undefined || field.shown !== field.value);
    if (!isTyped) return now;
    const isChanged = now.stored !== old && now.stored !== scaled(field, toWholeScaled);
    if (isChanged) clashes.push(field.disc);
    return field;
  });
  return { fields: merged, clashes };
}

/**
 * Returns the value to store for what the field shows. Text that is no number stays as it is; with a scale an
 * empty field counts as 0.
 */
function scaled(
  { scale, shown }: FilledField,
  convert: (text: string, scale: number) => string | undefined,
): string {
  return scale === undefined ? shown : (convert(shown.trim() || '0', scale) ?? shown);
}

/**
 * Returns the file that the device starts with, without its end mark. The file takes scaled values in whole
 * numbers only. Entries that the form has no field for stay.
 */
export function valuesText(
  fields: readonly FilledField[],
  stored: ReadonlyMap<string, string>,
): string {
  const entries = new Map(
    withKey(fields).map((field) => [field.field, field.stored ?? scaled(field, toWholeScaled)]),
  );
  const others = [...stored].filter(([key]) => !entries.has(key));
  return [...entries, ...others].map(([key, value]) => `${key}=${value}^`).join('');
}

export function commandText(fields: readonly FilledField[]): string {
  return withKey(fields)
    .map((field) => `{{${field.field}}}_${commandValue(field)},`)
    .join('');
}

/** Leaves out the entries of a form that are headings only. */
function withKey(fields: readonly FilledField[]): readonly FilledField[] {
  return fields.filter(({ field }) => field !== '');
}

function commandValue(field: FilledField): string {
  return field.stored === undefined ? scaled(field, toScaled) : plainValue(field.stored);
}

/** Why a field's value cannot be sent: it would end its entry in the file or command, or is no number. */
export function faultOf(field: FilledField, isCommand: boolean): 'breaks' | 'number' | undefined {
  const isTyped = field.stored === undefined;
  if (
    isCommand ? /[,|^#\r\n]/.test(commandValue(field)) : isTyped && breaksCaretText(field.shown)
  ) {
    return 'breaks';
  }
  const isNumber = field.shown.trim() === '' || parseNumber(field.shown) !== undefined;
  return isTyped && field.kind === 'number' && !isNumber ? 'number' : undefined;
}

/** True when the value is shorter or longer than the form asks for. The device takes it all the same. */
export function hasOddLength({ kind, shown, minlen = 1, maxlen = Infinity }: FilledField): boolean {
  const isTyped = kind === 'text' || kind === 'number';
  return isTyped && (shown.length < minlen || shown.length > maxlen);
}

function isObject(value: unknown): value is Json {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function objectsOf(value: unknown): Json[] {
  return Array.isArray(value) ? value.filter(isObject) : [];
}

function textOf(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
