import { CutReply, Refusal } from '../failure';
import { FieldCatalog } from './field-catalog';
import { MessageField } from './message-field';
import { utf8Length } from './utf8';

/** Fields in the order of the wire, each under the name that the reader gives its value. */
export type ReplyFields = Record<string, MessageField>;

export type ReplyValues<F extends ReplyFields> = { [K in keyof F]: string };

/** One packed message: its code, then each field with its value. An unset value goes out empty. */
export function packMessage(
  code: string,
  ...fields: readonly (readonly [field: MessageField, value?: string | number])[]
): string {
  return (
    FieldCatalog.messageCode.pack(code) +
    fields.map(([field, value]) => field.pack(value === undefined ? '' : String(value))).join('')
  );
}

/** Reads fields in order; those that the text does not reach are empty. */
export function unpackFields<F extends ReplyFields>(
  text: string,
  fields: F,
): { values: ReplyValues<F>; rest: string; isWhole: boolean } {
  let rest: string | undefined = text;
  let isWhole = true;
  const values = {} as ReplyValues<F>;
  for (const key of Object.keys(fields) as (keyof F)[]) {
    const unpacked = (fields[key] as MessageField).unpack(rest);
    isWhole &&= !!rest && unpacked.rest !== undefined;
    values[key] = unpacked.value;
    rest = unpacked.rest;
  }
  return { values, rest: rest ?? '', isWhole };
}

/** Reads up to `count` records of the same fields, as many as the text holds whole. */
export function unpackRecords<F extends ReplyFields>(
  text: string,
  count: number,
  fields: F,
): { records: ReplyValues<F>[]; rest: string } {
  const records: ReplyValues<F>[] = [];
  let rest = text;
  while (records.length < count && rest !== '') {
    const unit = unpackFields(rest, fields);
    if (unit.isWhole) records.push(unit.values);
    rest = unit.rest;
  }
  return { records, rest };
}

export function isErrorReply(reply: string): boolean {
  return reply.startsWith('err');
}

/** Returns the reply without its lead character. An error reply, which has none, is thrown. */
export function replyBody(reply: string): string {
  if (isErrorReply(reply)) throw reply;
  return reply.slice(1);
}

/**
 * Returns what follows the code "00", with which a device accepts a message. Throws for any other reply;
 * `reason` is the field in which a refusal gives its reason.
 */
export function acceptedReply(reply: string, messageCode: string, reason?: MessageField): string {
  const body = replyBody(reply);
  if (!body.startsWith(messageCode)) throw new CutReply();
  const text = body.slice(messageCode.length);
  const code = text.slice(0, 2);
  if (code === '00') return text.slice(2);
  if (code.length < 2) throw new CutReply();
  // The reason is read to the end of the reply: controllers count its length differently.
  throw new Refusal(code, reason && text.slice(2 + reason.headDigits));
}

/** Returns the members of a reply's JSON object or list. */
export function readJson(
  text: string,
  revive?: (key: string, value: unknown) => unknown,
): Readonly<Record<string, unknown>> {
  try {
    return Object(JSON.parse(text, revive));
  } catch {
    throw new CutReply();
  }
}

const LENGTH_DIGITS = 6;

/**
 * Returns the file that stands behind the digits of its length. Controllers count the length differently, so a
 * wrong one is accepted, unless a file was announced and nothing came. With length 0 an empty file is correct.
 */
export function fileOf(text: string): string {
  const length = text.slice(0, LENGTH_DIGITS);
  const file = text.slice(LENGTH_DIGITS);
  if (!/^\d{6}$/.test(length) || (file === '' && Number(length) > 0)) throw new CutReply();
  return file;
}

/**
 * As `fileOf`, for a file that is written back and so must have arrived whole. It has to show its end, which most
 * files mark, or to be exactly as long as declared, counted in bytes or in characters.
 */
export function wholeFileOf(text: string, hasEnd = hasEndMark): string {
  const file = fileOf(text);
  if (!hasEnd(file) && !isAsLongAsDeclared(text, file)) throw new CutReply();
  return file;
}

/**
 * As `fileOf`, for records that are only shown and that each end with "^". A record that breaks off is left out:
 * nobody knows what its last number would have been.
 */
export function recordsOf(text: string): { records: string; isWhole: boolean } {
  const file = fileOf(text);
  if (isAsLongAsDeclared(text, file)) return { records: file, isWhole: true };
  const end = file.lastIndexOf('^') + 1;
  const isEnded = file.slice(end).trim() === '';
  const isShort = file.length < Number(text.slice(0, LENGTH_DIGITS));
  return { records: file.slice(0, end), isWhole: isEnded && !isShort };
}

function isAsLongAsDeclared(text: string, file: string): boolean {
  const length = Number(text.slice(0, LENGTH_DIGITS));
  return length === file.length || length === utf8Length(file);
}

export function hasEndMark(file: string): boolean {
  return /#\$[\^\s]*$/.test(file);
}
