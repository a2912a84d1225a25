/*
 * Checks the text formats that are exchanged with devices: packed fields, messages and records,
 * replies, caret-separated files and compressed text. Expected values are written out as they
 * stand on the wire, so a change to a length head or a separator shows up here. Multi-byte
 * characters appear throughout because announced lengths count UTF-8 bytes, not characters.
 */
import { expect, test } from 'vitest';
import { breaksCaretText, parseCaretText } from './caret-text';
import { FieldCatalog as F } from './field-catalog';
import { FieldKind, MessageField } from './message-field';
import { packMessage, replyBody, unpackFields, unpackRecords } from './packed-message';
import { inflateBase64, toZlibBase64 } from './zlib-base64';

/**
 * Only FIX packs by the length 2. The other kinds take their limit from their head digits, so LVAR
 * carries up to 9 bytes.
 */
const field = (kind: FieldKind) => new MessageField(kind, 2, kind);

test.each<[FieldKind, string, string]>([
  ['FIX', '5', '5 '],
  ['FIX', '', '00'],
  ['FIX', '123', '12'],
  ['LVAR', '', '0'],
  ['LVAR', ' ab ', '2ab'],
  ['LVAR', '中', '3中'],
  ['LVAR', '😀', '4😀'],
  ['LVAR', '123456789012', '9123456789'],
  // Half a character would spoil the message: only whole ones go out.
  ['LVAR', '12345678中', '812345678'],
  ['LLLLLLVAR', 'a=1^', '000004a=1^'],
])('%s packs "%s" as "%s"', (kind, value, wire) => {
  expect(field(kind).pack(value)).toBe(wire);
});

test('a name or file that is too long is refused, never sent shortened', () => {
  // Each character has 3 bytes: 33 of them make 99, the most that two digits can announce, and 34
  // would make 102.
  expect(field('LLVAR').pack('中'.repeat(33))).toBe(`99${'中'.repeat(33)}`);
  expect(() => field('LLVAR').pack('中'.repeat(34))).toThrow('未发送');
});

test.each<[FieldKind, string, string, string | undefined]>([
  ['LVAR', '2abX', 'ab', 'X'],
  ['LVAR', '6中文X', '中文', 'X'],
  ['LVAR', '0', '', ''],
  ['LVAR', '5ab', '', undefined],
  ['LLVAR', 'x1ab', '', undefined],
  ['LLVAR', '1', '', undefined],
  ['FIX', '01rest', '01', 'rest'],
  ['FIX', '0', '0', undefined],
])('%s reads "%s" as "%s"', (kind, text, value, rest) => {
  expect(field(kind).unpack(text)).toEqual({ value, rest });
});

test('fields behind the end of a short reply are empty', () => {
  // The message code takes "040". The "5" left over is no whole usercode, so nothing remains for
  // id either.
  const reply = unpackFields('0405', { messageCode: F.messageCode, code: F.usercode, id: F.id });
  expect(reply).toMatchObject({ values: { messageCode: '040', code: '', id: '' }, rest: '' });
});

test('records end with their count or with the text', () => {
  const valve = { board: F.ldata, open: F.onebyte0 };
  // "111" is a board of length 1 and its open flag, "120" the next. The count stops the reading
  // there, although "131" would make a third record.
  expect(unpackRecords('1111201310', 2, valve)).toEqual({
    records: [
      { board: '1', open: '1' },
      { board: '2', open: '0' },
    ],
    rest: '1310',
  });
  // Here the text ends after board 2, and the record without its flag is dropped.
  expect(unpackRecords('11112', 5, valve).records).toEqual([{ board: '1', open: '1' }]);
});

test('a message is its code and its fields, unset ones empty', () => {
  const file = packMessage(
    '010',
    [F.serial, 1],
    [F.config_name, 'config/menu.properties'],
    [F.ldata],
  );
  // To be read as 010, 1, 22 with the 22 bytes of the path, and 0 for the field without a value.
  expect(file).toBe('0101122config/menu.properties0');
});

test('an error reply is thrown whole, any other loses its lead character', () => {
  expect(replyBody('S00')).toBe('00');
  expect(() => replyBody('error:no such machine')).toThrow('error:no such machine');
});

test('device files keep their entries and drop comments', () => {
  // Blank items and "d" have no "=". In "c=#3" the "#" opens the value and so belongs to it, while
  // " #c" behind a value is a comment.
  const text = 'a=1^^ ^#x=2^b = 2 #c^c=#3^d^e=f=g^#$';
  expect([...parseCaretText(text)]).toEqual([
    ['a', '1'],
    ['b', '2'],
    ['c', '#3'],
    ['e', 'f'],
  ]);
  expect(['一号温室', 'a^b', 'a=b', 'a#b', 'a\nb'].map(breaksCaretText)).toEqual([
    false,
    true,
    true,
    true,
    true,
  ]);
});

test('compressed text comes back as it was; a plain reply is told from it', () => {
  const reply = 'S010000030{"titlename":"","list":[]}^#$^';
  expect(new TextDecoder().decode(inflateBase64(toZlibBase64(reply + '温室')))).toBe(
    reply + '温室',
  );
  const sent = 'eNoLNjA0AAFjg2qlksySnNS8xNxUJSslJR2lnMziEiWr6NjaOGWVOADliAum';
  expect(new TextDecoder().decode(inflateBase64(sent))).toBe(reply);
  // The second reply consists of Base64 characters only, so decoding alone would not give it away;
  // the zlib header does.
  for (const plain of [reply, 'S010000000']) {
    expect(() => inflateBase64(plain)).toThrow('incorrect header check');
  }
});
