/*
 * Checks the file of a cloud user from outside to inside: its seal and end mark, its path, and the
 * record that `splitUserRecord` takes apart and `joinUserRecord` puts together.
 */
import { expect, it } from 'vitest';
import {
  decipherUserRecord,
  encipherUserRecord,
  joinUserRecord,
  newUserRecordText,
  replacePasswordRecord,
  splitUserRecord,
  userRecordPath,
} from './user-record';

const siteList = 'abc123#10000001|192.168.68.200|admin|123456|一号温室|0|';

it.each(['', '^', ' \n'])('opens a user file that arrives with "%s" behind its end mark', (end) => {
  const file = encipherUserRecord(siteList, '13900000001') + end;
  expect(decipherUserRecord(file, '13900000001')).toBe(siteList);
});

it('refuses the file of another user', () => {
  const file = encipherUserRecord(siteList, '13900000001');
  expect(() => decipherUserRecord(file, '13900000002')).toThrow();
});

it('knows no file of a user code that climbs out of the folder', () => {
  expect(userRecordPath('13900000001')).toBe('user/13900000001.properties');
  for (const code of ['../a', 'a/b', 'a\\b', '..']) expect(userRecordPath(code)).toBeUndefined();
});

const figures = 'A/40/10|广告/30|销售量,1月/2';
/**
 * Four fields are the fewest that count as a site; an empty one among them keeps its place.
 */
const site = ['1', '', 'admin', '123456'];

// In the third row "2|x|y" has three fields and is dropped. So is the empty item behind the last
// "#": `Number('')` is 0, which passes as a series, but leaves one field. Joining therefore need
// not give back the text that was split.
it.each([
  ['a password alone', 'abc123', [], undefined, 'abc123'],
  ['a new user', newUserRecordText('abc123'), [], undefined, 'abc123'],
  [
    'a short site among what is none',
    'abc123#1||admin|123456#2|x|y#',
    [site],
    undefined,
    'abc123#1||admin|123456',
  ],
  [
    'figures, of which the last ones count',
    `abc123#B/1/1|#1||admin|123456#${figures}`,
    [site],
    figures,
    `abc123#1||admin|123456#${figures}`,
  ],
])('takes apart %s', (_, text, sites, operationData, joined) => {
  const record = splitUserRecord(text);
  expect(record).toEqual({ password: 'abc123', sites, operationData });
  expect(joinUserRecord(record)).toBe(joined);
});

// The doubled "#" must survive, which splitting and joining the record would not achieve.
it.each([
  ['old', 'new'],
  ['old#', 'new#'],
  ['old#1||admin|123456##', 'new#1||admin|123456##'],
])('a new password turns "%s" into "%s"', (before, after) => {
  expect(replacePasswordRecord(before, 'new')).toBe(after);
});
