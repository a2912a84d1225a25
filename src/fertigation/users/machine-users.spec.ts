import { expect, it } from 'vitest';
import { EMPTY_USER, userFault } from '@core/device-users/user-policy';
import { MACHINE_USERS } from './machine-users';

const user = { ...EMPTY_USER, id: 'lisi', password: 'abc', name: '李四', type: '1' };

it.each([
  [{}, undefined],
  [{ password: '  ' }, '请填写用户密码！'],
])('finds the fault of %o', (change, fault) => {
  expect(userFault({ ...user, ...change }, MACHINE_USERS)).toBe(fault);
});
