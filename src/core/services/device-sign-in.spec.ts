/*
 * Checks how signing in to a device is remembered: for how long, for whom, and whether the user
 * may only look. A fake clock is moved past the last valid day, and a fixed site list takes the
 * place of the stored credentials. Each call of `auth` builds a new service, while dates of
 * sign-ins go to `localStorage`, which is why a failed sign-in is checked by its being empty.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CredentialStore } from '../session/credential-store';
import { HouseSession } from '../session/house-session';
import { deviceOf } from '../device';
import { ZONE, serviceWith } from '../testing/service';
import { failureText } from '../failure';
import {
  DeviceAuthService,
  FertilizerLoginService,
  LocalHouseLoginService,
} from './device-sign-in';

/**
 * Site 10000001 is listed twice with different passwords; the sign-in message expected below
 * carries the one from the later record.
 */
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

/**
 * The page's user 'lisi' differs from the user in the site list. The message must name 'lisi' but
 * take the password from the list.
 */
const MACHINE = deviceOf({ series: '20000001', usercode: 'lisi', type: '1' });

test('a sign-in with the site list counts for sixty days, for its user alone', async () => {
  vi.setSystemTime(new Date(2026, 11, 20));
  const { service, sent } = auth();
  expect(service.checkDeviceAuth(ZONE)).toBe(false);
  await service.loginDevice(ZONE, 'greenhouse');
  expect(sent).toMatchObject([{ message: '04005admin06123456', channel: 'greenhouse' }]);
  // Sixty days from 20 December end on 18 February. Whole days count, so 23:00 on that day is
  // still valid and midnight after it is not.
  vi.setSystemTime(new Date(2027, 1, 18, 23));
  expect(service.checkDeviceAuth(ZONE)).toBe(true);
  expect(service.checkDeviceAuth({ ...ZONE, usercode: 'lisi' })).toBe(false);
  vi.setSystemTime(new Date(2027, 1, 19));
  expect(service.checkDeviceAuth(ZONE)).toBe(false);
});

test('a sign-in for a user of the page counts for a month', async () => {
  // February has no 31st, so the month ends on the 28th. Letting the date overflow into March
  // would keep the sign-in valid on 1 March.
  vi.setSystemTime(new Date(2026, 0, 31));
  const { service, sent } = auth();
  await service.loginDevice2(MACHINE, 'machine');
  expect(sent).toMatchObject([{ message: '04004lisi01m', channel: 'fertilizer', peer: MACHINE }]);
  vi.setSystemTime(new Date(2026, 1, 28));
  expect(service.checkDeviceAuth(MACHINE)).toBe(true);
  vi.setSystemTime(new Date(2026, 2, 1));
  expect(service.checkDeviceAuth(MACHINE)).toBe(false);
});

// The last site occurs in no record of `HOUSES`, so there is no password to sign in with, and the
// message names the series.
test.each([
  ['a refusal', '10000001', 'S040010010', '签到失败,code=01'],
  ['an error reply', '10000001', 'error', 'error'],
  ['a cut reply', '10000001', 'S0400', '回复数据不完整'],
  ['an unknown site', '10000009', 'S04000', 'no machine[10000009] configed!'],
])('%s rejects and leaves no date', async (_, series, reply, failure) => {
  const signIn = auth(reply).service.loginDevice({ ...ZONE, series }, 'greenhouse');
  expect(await signIn.catch(failureText)).toBe(failure);
  expect(localStorage.length).toBe(0);
});

test('a local device needs no further sign-in', () => {
  expect(auth().service.checkDeviceAuth(deviceOf({}, true))).toBe(true);
});

test('a machine tells which kind it is', async () => {
  const ask = (reply: string) =>
    serviceWith(FertilizerLoginService, reply).service.query(MACHINE, 'm');
  expect(await ask('S040001111000015')).toMatchObject({ fertilizerType: '5' });
  // This is the reply above without its last five characters; it still signs in, with '0' as the
  // kind.
  expect(await ask('S0400011110')).toMatchObject({ fertilizerType: '0' });
});

test('who may only look is known by user and device, on the local network too', async () => {
  // The session is not handed to the service, yet it must know the result of a sign-in made after
  // it was created.
  const session = new HouseSession();
  await auth('S04000211').service.loginDevice(ZONE, 'greenhouse');
  // Each of these differs from `ZONE` in one respect only, so a mark kept by device alone or by
  // user alone would fail here.
  const others = [
    { ...ZONE, series: '10000002' },
    { ...ZONE, usercode: 'lisi' },
  ];
  expect([ZONE, ...others].map((device) => session.isVisitor(device))).toEqual([
    true,
    false,
    false,
  ]);
  // The name 'guest' means nothing by itself: only the reply to the local sign-in makes this user
  // a visitor. The user code 'visitor' counts as one without any sign-in.
  const guest = deviceOf({ usercode: 'guest' }, true);
  expect(session.isVisitor(guest)).toBe(false);
  await serviceWith(LocalHouseLoginService, 'S04000211').service.login(guest, '123456');
  expect(session.isVisitor(guest)).toBe(true);
  expect(session.isVisitor({ ...MACHINE, usercode: 'visitor' })).toBe(true);
});
