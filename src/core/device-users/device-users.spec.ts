import { expect, it } from 'vitest';
import { CutReply } from '../failure';
import { deviceOf } from '../device';
import { serviceWith } from '../testing/service';
import {
  LocalUserListQueryService,
  LocalUserUpdateService,
  MachinePasswordUpdateService,
  MachineUserListQueryService,
  MachineUserUpdateService,
} from './user-messages';

const house = deviceOf({ series: '10000001', usercode: 'admin', type: '0' });
const machine = deviceOf({ series: '20000001', usercode: 'admin', type: '1' });

it('lists the users that a reply holds, however many it announces', async () => {
  const reply = 'S04113125admin09管理员100004lisi06李四0130043区';
  const users = [
    { id: 'admin', name: '管理员', type: '1', roomid: '', roomname: '' },
    { id: 'lisi', name: '李四', type: '0', roomid: '3', roomname: '3区' },
  ];
  const ofHouse = serviceWith(LocalUserListQueryService, reply);
  expect(await ofHouse.service.queryUser(house)).toEqual(users);
  const ofMachine = serviceWith(MachineUserListQueryService, reply);
  expect(await ofMachine.service.queryUser(machine)).toEqual(users);
  expect(
    [...ofHouse.sent, ...ofMachine.sent].map(({ message, channel }) => [message, channel]),
  ).toEqual([
    ['0411041000', 'greenhouse'],
    ['0411041000', 'fertilizer'],
  ]);
});

it('takes a list that breaks off for no whole one', async () => {
  const { service } = serviceWith(LocalUserListQueryService, 'S04112125admin09管理员10000');
  expect(await service.queryUser(house)).toHaveLength(1);
  await expect(service.queryUser(house, 'whole')).rejects.toBeInstanceOf(CutReply);
});

it('changes users, and a machine is told who asks', async () => {
  const reply = 'S04300000';
  const user = { id: 'lisi', password: 'abc', name: '李四', type: '0', roomid: '3' };
  const ofHouse = serviceWith(LocalUserUpdateService, reply);
  await ofHouse.service.updateUser(house, 'add', user);
  const ofMachine = serviceWith(MachineUserUpdateService, reply);
  await ofMachine.service.updateUser(machine, 'update', { ...user, roomid: '' });
  await ofMachine.service.updateUser(machine, 'delete', { id: 'lisi', name: '李四' });
  const own = serviceWith(MachinePasswordUpdateService, reply);
  await own.service.updateUserPassword({ ...machine, usercode: 'zhang' }, 'old', 'new12');
  expect([...ofHouse.sent, ...ofMachine.sent, ...own.sent].map(({ message }) => message)).toEqual([
    '043004lisi03abc06李四013',
    '043104lisi03abc06李四0005admin',
    '043204lisi0006李四0005admin',
    '043305zhang03old05new120000',
  ]);
});

it.each(['S043it000', 'S043', 'error:no such machine'])(
  'takes "%s" for no change',
  async (reply) => {
    const { service } = serviceWith(MachineUserUpdateService, reply);
    await expect(service.updateUser(machine, 'add', {})).rejects.toBeDefined();
  },
);
