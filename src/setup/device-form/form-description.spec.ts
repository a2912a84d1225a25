/*
 * Checks the way of a value through a device's form: from the stored text to what the field shows,
 * and back to the file or the command. The fields are filled from stored entries, changed with
 * `withEntry`, and then written by `valuesText` and `commandText`, which differ in rounding and in
 * what they can carry.
 */
import { expect, test } from 'vitest';
import { caretEntries } from '@core/codec/caret-text';
import {
  commandText,
  faultOf,
  fillFields,
  readDescription,
  valuesText,
  withEntry,
  withTypedValues,
} from './form-description';

/**
 * Goes through JSON as a device's description does, so missing members get the defaults of
 * `readDescription`.
 */
function form(fields: object[], stored = '') {
  const { base } = readDescription(JSON.stringify({ base: fields }));
  return fillFields(base, caretEntries(stored));
}

// The file takes whole numbers, rounded down: 2.7 becomes 2, and -0.15 × 10 = -1.5 becomes -2,
// while the command keeps the fraction. A scale of '' or '0' counts as none, so an empty text then
// stays empty and does not become 0.
test.each([
  { scale: '10', typed: '15.5', file: '155', command: '155' },
  { scale: '10', typed: '-0.15', file: '-2', command: '-1.5' },
  { scale: 100, typed: '0.07', file: '7', command: '7' },
  { scale: '1', typed: '2.7', file: '2', command: '2.7' },
  { scale: '10', typed: 'abc', file: 'abc', command: 'abc' },
  { scale: '10', typed: '', file: '0', command: '0' },
  { scale: '', typed: '', file: '', command: '' },
  { scale: '0', typed: '5', file: '5', command: '5' },
])('"$typed" at a scale of "$scale" is stored as "$file"', ({ scale, typed, file, command }) => {
  const fields = withEntry(form([{ field: '0.2', type: '0', scale }]), 0, typed);
  expect(valuesText(fields, new Map())).toBe(`0.2=${file}^`);
  expect(commandText(fields)).toBe(`{{0.2}}_${command},`);
});

test('what nobody has changed goes back as it was stored, also what has no field', () => {
  const stored = '0.9=7^0.2=15.55 # EC^0.6=x^#$';
  const fields = form(
    [
      { disc: 'A heading' },
      { field: '0.2', scale: '10' },
      { field: '0.6', scale: '10' },
      { field: '0.7', value: '3', scale: '10' },
    ],
    stored,
  );
  expect(fields.map((field) => field.shown)).toEqual(['', '1.555', 'x', '3']);
  // An untouched value is written raw, with its remark and without scaling it again. 0.7 has
  // nothing stored, so its default 3 goes out as 30; 0.9 has no field and follows at the end.
  expect(valuesText(fields, caretEntries(stored))).toBe('0.2=15.55 # EC^0.6=x^0.7=30^0.9=7^');
  expect(commandText(fields)).toBe('{{0.2}}_15.55,{{0.6}}_x,{{0.7}}_30,');
});

test('typed values go over what the device has now, and what both have changed is told', () => {
  const fields = [
    { field: '1', disc: 'EC', scale: '10' },
    { field: '2', disc: 'pH' },
    { field: '3', disc: 'water' },
    { field: '4', disc: 'air', value: '7' },
  ];
  const before = caretEntries('1=15^2=6^3=8');
  const present = caretEntries('1=20^2=7^3=8^4=9');
  // Only places 0 and 2 are typed. The first clashes, as the device went from 15 to 20 while 18
  // was typed; the third does not, as the device still has 8.
  const edited = withEntry(withEntry(form(fields, '1=15^2=6^3=8'), 0, '1.8'), 2, '5');
  const merged = withTypedValues(present, before, edited);
  expect(merged.clashes).toEqual(['EC']);
  expect(valuesText(merged.fields, present)).toBe('1=18^2=7^3=5^4=9^');
  // No clash when the device already holds just what was typed.
  expect(withTypedValues(caretEntries('1=18^3=5'), before, edited).clashes).toEqual([]);
});

// A comma ends an entry of a command but not one of the file, so the second text is refused in
// commands only. An empty number field is no fault.
test.each([
  { type: '0', typed: 'a^0.9=1', inFile: 'breaks', inCommand: 'breaks' },
  { type: '0', typed: '1,{{0.9}}_1', inFile: undefined, inCommand: 'breaks' },
  { type: '1', typed: '1o', inFile: 'number', inCommand: 'number' },
  { type: '1', typed: '', inFile: undefined, inCommand: undefined },
])('"$typed" is refused where it does harm', ({ type, typed, inFile, inCommand }) => {
  const [field] = withEntry(form([{ field: '0.2', type }]), 0, typed);
  expect([faultOf(field!, false), faultOf(field!, true)]).toEqual([inFile, inCommand]);
});

test.each([
  [{ runtype: 1 }, true],
  [{ runtype: '1' }, true],
  [{}, false],
])('the description %j sets the memory: %s', (description, isCommand) => {
  expect(readDescription(JSON.stringify(description))).toMatchObject({ isCommand, base: [] });
});
