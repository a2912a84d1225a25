import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CredentialStore } from '../session/credential-store';
import { HouseSession } from '../session/house-session';
import { serviceWith } from '../testing/service';
import { setServerMode } from '../transport/server-mode';
import {
  DeviceAuthService,
  FertilizerLoginService,
  LocalHouseLoginService,
} from './device-sign-in';

const HOUSES =
  'abc123#10000001|h|admin|old|一号温室|0|#20000001|h|admin|m|水肥机|1|' +
  '#10000001|h|admin|123456|一号温室|0|#30000001|h|admin|x|气象站|2|#A/1|B/2|C/3';

function auth(reply = 'S040001011') {
  const credentials = { get: async () => HOUSES };
  return serviceWith(DeviceAuthService, reply, [
    { provide: CredentialStore, useValue: credentials },
  ]);
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a sign-in with the site list counts for sixty days', async () => {
  vi.setSystemTime(new Date(2026, 11, 20));
  const { service, sent } = auth();
  expect(service.checkDeviceAuth('10000001')).toBe(false);
  await service.loginDevice('10000001', '0');
  expect(sent).toMatchObject([{ message: '04005admin06123456', channel: 'greenhouse' }]);
  // Months count from zero: this is 18 February.
  expect(localStorage.getItem('10000001')).toBe('20270118');
  vi.setSystemTime(new Date(2027, 1, 18, 23));
  expect(service.checkDeviceAuth('10000001')).toBe(true);
  vi.setSystemTime(new Date(2027, 1, 19));
  expect(service.checkDeviceAuth('10000001')).toBe(false);
});

test('a sign-in for a user of the page counts for a month', async () => {
  vi.setSystemTime(new Date(2026, 0, 31));
  const { service, sent } = auth();
  await service.loginDevice2('20000001', '1', 'lisi');
  expect(sent).toMatchObject([
    { message: '04004lisi01m', channel: 'fertilizer', series: '20000001', timeoutMs: 10_000 },
  ]);
  expect(localStorage.getItem('20000001')).toBe('20260131');
  vi.setSystemTime(new Date(2026, 2, 1));
  expect(service.checkDeviceAuth('20000001')).toBe(false);
});

test.each([
  ['a refusal', '10000001', '0', 'S040010010', '签到失败,code=01'],
  ['an error reply', '10000001', '0', 'error', 'error'],
  ['an unknown site', '10000009', '0', 'S04000', 'no machine[10000009] configed!'],
  ['a site that nobody signs in to', '30000001', '2', 'S04000', '该类型的设备不能签到:2'],
])('%s rejects and leaves no date', async (_, series, type, reply, failure) => {
  await expect(auth(reply).service.loginDevice(series, type)).rejects.toBe(failure);
  expect(localStorage.length).toBe(0);
});

test('a local device needs no further sign-in', () => {
  setServerMode('machine');
  expect(auth().service.checkDeviceAuth('10000001')).toBe(true);
});

test('a machine tells which kind it is', async () => {
  const site = { series: '20000001', user: 'admin', password: '123456' };
  const ask = (reply: string) => serviceWith(FertilizerLoginService, reply).service.query(site);
  expect(await ask('S040001111000015')).toMatchObject({ fertilizerType: '5' });
  expect(await ask('S0400011110')).toMatchObject({ fertilizerType: '0' });
});

test('who may only look is known by device, on the local network too', async () => {
  const session = new HouseSession();
  await auth('S04000211').service.loginDevice('10000001', '0');
  expect([session.isVisitor('10000001'), session.isVisitor('10000002')]).toEqual([true, false]);
  expect(session.isVisitor()).toBe(false);
  await serviceWith(LocalHouseLoginService, 'S04000211').service.login('guest', '123456');
  expect(session.isVisitor()).toBe(true);
});
