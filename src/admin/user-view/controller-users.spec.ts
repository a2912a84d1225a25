/*
 * Checks which entries the controller's user policy refuses, and how zones are read from its
 * reply.
 */
import { expect, it } from 'vitest';
import { EMPTY_USER, userFault } from '@core/device-users/user-policy';
import { CONTROLLER_USERS } from './controller-users';
import { readZones } from './zone-list';

const user = { ...EMPTY_USER, id: 'lisi', password: 'abc', name: '李四', type: '1' };

// Names may have two to ten characters: `a_-4567890` has exactly ten and passes, `a2345678901` has
// eleven.
it.each([
  [{ id: '' }, '请填写用户账号！'],
  [{ id: 'Lisi' }, '用户账号只能包含小写字母！'],
  [{ id: 'lisi ' }, '用户账号只能包含小写字母！'],
  [{ password: ' ' }, '请填写用户密码！'],
  [{ name: '' }, '请填写用户名称！'],
  [{ name: '李' }, '用户名称输入不正确！'],
  [{ name: '李 四' }, '用户名称输入不正确！'],
  [{ name: 'a2345678901' }, '用户名称输入不正确！'],
  [{ type: '' }, '请选择用户类型'],
  [{ type: '0' }, '请选择工作区域'],
  [{ type: '0', roomid: '3' }, undefined],
  [{ name: 'a_-4567890' }, undefined],
])('finds the fault of %o', (change, fault) => {
  expect(userFault({ ...user, ...change }, CONTROLLER_USERS)).toBe(fault);
});

// Only the character right before each sign counts, so `S04212号` gives zone 2.
it.each([
  ['S0421号2号', ['1', '2']],
  ['S04212号', ['2']],
  ['S042', []],
  ['号3号', ['3']],
])('reads the zones of "%s"', (reply, ids) => {
  expect(readZones(reply)).toEqual(ids.map((id) => ({ id, name: `${id}区` })));
});
