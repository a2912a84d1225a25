import { FieldCatalog } from './field-catalog';
import { MessageField } from './message-field';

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

/** The reply without its lead character. An error reply, which has none, is thrown. */
export function replyBody(reply: string): string {
  if (isErrorReply(reply)) throw reply;
  return reply.slice(1);
}

/** What stands first in most replies: "00" when the device has done what it was told. */
export function responseCodeOf(body: string): string {
  const { messageCode, responseCode } = FieldCatalog;
  return unpackFields(body, { messageCode, responseCode }).values.responseCode;
}
