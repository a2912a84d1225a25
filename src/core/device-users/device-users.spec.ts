import { expect, it } from 'vitest';
import { deviceOf } from '../device';
import { serviceWith } from '../testing/service';
import { DeviceUserService } from './device-user.service';

const house = deviceOf({ series: '10000001', usercode: 'admin', type: '0' });
const machine = deviceOf({ series: '20000001', usercode: 'admin', type: '1' });

it('lists the users that a reply holds, however many it announces', async () => {
  const reply = 'S04113125admin09管理员100004lisi06李四0130043区';
  const { service, sent } = serviceWith(DeviceUserService, reply);
  const users = [
    { id: 'admin', name: '管理员', type: '1', roomid: '', roomname: '' },
    { id: 'lisi', name: '李四', type: '0', roomid: '3', roomname: '3区' },
  ];
  expect(await service.queryUser(house, 'greenhouse')).toEqual(users);
  expect(await service.queryUser(machine, 'machine')).toEqual(users);
  expect(sent.map(({ message, channel }) => [message, channel])).toEqual([
    ['0411041000', 'greenhouse'],
    ['0411041000', 'fertilizer'],
  ]);
});

it('changes users, and a machine is told who asks', async () => {
  const { service, sent } = serviceWith(DeviceUserService, 'S04300000');
  const user = { id: 'lisi', password: 'abc', name: '李四', type: '0', roomid: '3' };
  await service.updateUser(house, 'greenhouse', 'add', user);
  await service.updateUser(machine, 'machine', 'update', { ...user, roomid: '' });
  await service.updateUser(machine, 'machine', 'delete', { id: 'lisi', name: '李四' });
  await service.updateUserPassword({ ...machine, usercode: 'zhang' }, 'old', 'new12');
  expect(sent.map(({ message }) => message)).toEqual([
    '043004lisi03abc06李四013',
    '043104lisi03abc06李四0005admin',
    '043204lisi0006李四0005admin',
    '043305zhang03old05new120000',
  ]);
});

it.each(['S043it000', 'S043', 'error:no such machine'])(
  'takes "%s" for no change',
  async (reply) => {
    const { service } = serviceWith(DeviceUserService, reply);
    await expect(service.updateUser(machine, 'machine', 'add', {})).rejects.toBeDefined();
  },
);
