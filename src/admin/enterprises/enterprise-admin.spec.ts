import { expect, it } from 'vitest';
import { CutReply } from '@core/failure';
import { CLOUD } from '@core/device';
import { serviceWith } from '@core/testing/service';
import {
  addressFor,
  changedList,
  deviceFault,
  usersIn,
  withAddresses,
  withoutAddress,
} from './device-list';
import { EnterpriseAdminService } from './enterprise-admin.service';
import { readVersionList, upgradeOf } from './firmware';

const USER = '13900000001';

it('reads enterprises and devices, past empty records', async () => {
  const reply = (message: string) =>
    message.startsWith('321#0')
      ? `S321#00#E1,示范园,${USER}/13900000002,${USER}||E2,空园,,|`
      : 'S321#00#10000001,一号温室,1.0.0,0|20000001,水肥机,1.0.0,1|';
  const { service, sent } = serviceWith(EnterpriseAdminService, reply);
  expect(await service.queryEnterprises(USER)).toEqual([
    { id: 'E1', name: '示范园', user: `${USER}/13900000002`, admin: USER },
    { id: 'E2', name: '空园', user: '', admin: '' },
  ]);
  expect(await service.queryDevices('E1')).toEqual([
    { serias: '10000001', name: '一号温室', version: '1.0.0', type: '0' },
    { serias: '20000001', name: '水肥机', version: '1.0.0', type: '1' },
  ]);
  expect(sent.map(({ message, peer }) => [message, peer])).toEqual([
    [`321#0#${USER}`, CLOUD],
    ['321#1#E1', CLOUD],
  ]);
});

const ENTERPRISE = `E1,示范园,${USER},${USER}`;

it.each([
  // Without its closing mark a record may lack users, or end in half a code.
  `${ENTERPRISE.slice(0, -4)}`,
  ENTERPRISE,
  `${ENTERPRISE}|E2`,
  'E1,示范园|',
])('takes "%s" for cut: its users would be written back', async (list) => {
  const { service } = serviceWith(EnterpriseAdminService, `S321#00#${list}`);
  await expect(service.queryEnterprises(USER)).rejects.toBeInstanceOf(CutReply);
  await expect(service.queryDevices('E1')).rejects.toBeInstanceOf(CutReply);
});

it('leaves no enterprise without administrators', async () => {
  const { service, sent } = serviceWith(EnterpriseAdminService, 'S321#00#');
  await expect(service.updateEnterpriseAdmins('E1', USER, [])).rejects.toBeDefined();
  expect(sent).toEqual([]);
});

it.each([
  ['b is added', ['a'], ['a', 'b'], ['a', 'x', 'b']],
  ['a is taken out', ['a'], [], ['x']],
  ['x is added, whom somebody else has added', ['a'], ['a', 'x'], ['a', 'x']],
])('does an edit to the list as it is now: %s', (_, before, after, sent) => {
  expect(changedList(['a', 'x'], before, after, (code) => code)).toEqual(sent);
});

it('sends each change with who asks for it', async () => {
  const { service, sent } = serviceWith(EnterpriseAdminService, 'S321#00#');
  const device = { serias: '10000001', name: '一号', address: '192.168.68.200', type: '0' };
  await service.updateEnterprise('E2', '新园', 'E1', 'edit', USER);
  await service.updateEnterpriseDevices('E1', USER, [device, { ...device, serias: '2' }]);
  await service.updateEnterpriseDevices('E1', USER, []);
  await service.updateEnterpriseUsers('E1', USER, ['a', 'b']);
  await service.updateEnterpriseAdmins('E1', USER, ['a']);
  await service.reloadParameters('token-08');
  expect(sent.map(({ message }) => message)).toEqual([
    `321#2#E2#新园#E1#1#${USER}`,
    `321#3#E1#${USER}#10000001,一号,192.168.68.200,0|2,一号,192.168.68.200,0`,
    `321#3#E1#${USER}#`,
    `321#4#E1#${USER}#a|b`,
    `321#5#E1#${USER}#a`,
    '321#9#token-08',
  ]);
});

it.each([
  ['S321#01#无权限', '无权限'],
  ['error', 'error'],
  ['S321#00', '回复数据不完整'],
  ['S321#00#10000001,一号温室,1.0.0,0|2000', '回复数据不完整'],
])('takes "%s" for a failure, of queries too', async (reply, reason) => {
  const { service } = serviceWith(EnterpriseAdminService, reply);
  await expect(service.queryDevices('E1')).rejects.toSatisfy((failure) =>
    String(failure).includes(reason),
  );
});

it('gives a device list its addresses back', () => {
  const site = { series: '1', address: '192.168.68.210', user: '', password: '', name: '' };
  const sites = [{ ...site, type: '0', fertilizer: '', video: '' }];
  const read = { name: '', version: '' };
  const devices = [
    { ...read, serias: '1', type: '0' },
    { ...read, serias: '2', type: '4' },
    { ...read, serias: '3', type: '0', address: '10.0.0.1' },
  ];
  expect(withoutAddress(devices, sites)).toEqual([devices[1]]);
  const addresses = withAddresses(devices, sites).map(({ address }) => address);
  expect(addresses).toEqual(['192.168.68.210', '192.168.68.201', '10.0.0.1']);
  expect(addressFor('1')).toBe('192.168.68.201');
  expect(addressFor('0', '192.168.68.201')).toBe('192.168.68.200');
  expect(addressFor('1', '10.0.0.1')).toBe('10.0.0.1');
});

it('lists no device twice', () => {
  const device = { serias: '1', name: '一号', address: '10.0.0.1', type: '0' };
  expect(deviceFault(device, [])).toBeUndefined();
  expect(deviceFault(device, [{ ...device, version: '' }])).toBe('设备已经被加过，不能重复增加');
});

it('takes typed user codes apart', () => {
  expect(usersIn(` ${USER} /\n13900000002/`)).toEqual([USER, '13900000002']);
});

it.each([
  ['0', { product: 'greenhouse', version: '1.0.1' }],
  ['4', { product: 'zazidediviv', version: '1.0.2' }],
  ['2', { refusal: '该类型的设备不能升级' }],
])('orders the firmware of type %s', (type, order) => {
  expect(upgradeOf(type, { house: '1.0.1', garden: '1.0.2' })).toEqual(order);
});

it.each([
  ['', '请输入要升级到的水肥目标版本'],
  ['1.0', '水肥版本号错误,需x.x.x如1.0.0'],
  ['1.0.0.1', '水肥版本号错误,需x.x.x如1.0.0'],
  ['1..0', '水肥版本号错误,需x.x.x如1.0.0'],
])('refuses the version "%s"', (garden, refusal) => {
  expect(upgradeOf('1', { house: '1.0.1', garden })).toEqual({ refusal });
});

it('reads the version list, and throws at what is none', () => {
  const versions = { house: '1.0.1', garden: '1.0.2' };
  expect(readVersionList('{"house":"1.0.1",^"garden":"1.0.2"}^')).toEqual(versions);
  expect(() => readVersionList('')).toThrow();
});
