import { expect, it } from 'vitest';
import { openUserRecord, sealUserRecord, userRecordPath } from './user-record';

const siteList = 'abc123#10000001|192.168.68.200|admin|123456|一号温室|0|';

it.each(['', '^', ' \n'])('opens a user file that arrives with "%s" behind its end mark', (end) => {
  const file = sealUserRecord(siteList, '13900000001') + end;
  expect(openUserRecord(file, '13900000001')).toBe(siteList);
});

it('refuses the file of another user', () => {
  const file = sealUserRecord(siteList, '13900000001');
  expect(() => openUserRecord(file, '13900000002')).toThrow();
});

it('knows no file of a user code that climbs out of the folder', () => {
  expect(userRecordPath('13900000001')).toBe('user/13900000001.properties');
  for (const code of ['../a', 'a/b', 'a\\b', '..']) expect(userRecordPath(code)).toBeUndefined();
});
