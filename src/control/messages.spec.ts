import { expect, test } from 'vitest';
import { ALL_RELAYS_OFF, relayOf, withRelay } from '@core/outputs/relays';
import { Device } from '@core/device';
import { ZONE as ZONE_1, serviceWith } from '@core/testing/service';
import { failureText } from '@core/failure';
import { TemporaryControlService } from './half-auto/temporary-control.service';
import { HouseStatusQueryService } from './manual-command/house-status-query.service';
import { ManualCommandService } from './manual-command/manual-command.service';
import { NetLimitService } from './set-net/net-limit.service';

const ZONE: Device = { ...ZONE_1, serial: '3' };

test('the state of a zone is read with what stands behind it', async () => {
  const { service, sent } = serviceWith(
    HouseStatusQueryService,
    'S0091111041区32353618512000025001001002800100000000000000000100000000000000010000000000000000000003182355552000022503210335531202301032103355312023010321033553120230103450101010101010101010190^0^0^0^0^0^0^0^0^0',
  );
  const status = await service.query(ZONE);
  expect(sent).toMatchObject([{ message: '0096902413005admin', peer: ZONE }]);
  expect(status.array).toMatchObject([
    {
      serial: '1',
      temprature: '235',
      wet: '618',
      light: '12000',
      water_status: '0000000000000000',
      switcher_status: '1000000000000000',
      control_type: '0',
    },
  ]);
  expect(status.responseUnit27).toHaveLength(3);
  expect([status.co2array, status.extnet2array]).toEqual([['450'], ['0']]);
  expect(status.watertimearray[0]).toHaveLength(10);
});

test('no zones, no lists', async () => {
  const { service } = serviceWith(HouseStatusQueryService, 'S00910');
  expect(await service.query(ZONE)).toMatchObject({ array: [], co2array: [], watertimearray: [] });
});

test('a manual command names the zone, its relays and nothing to water', async () => {
  const { service, sent } = serviceWith(ManualCommandService, 'S0150032353618512000');
  const relays = withRelay(ALL_RELAYS_OFF, relayOf('fan_1'), true);
  await service.execute(ZONE, 'run', relays, true);
  expect(sent[0]?.message).toBe(
    '015131' + '1000000000000000' + '0000000000000000' + '05admin' + '10' + '10'.repeat(11),
  );
});

test.each([
  ['error', 'error'],
  ['S01501101010', 'code=01'],
])('a manual command answered by %s has failed', async (reply, failure) => {
  const { service } = serviceWith(ManualCommandService, reply);
  const sent = service.execute(ZONE, 'stop', ALL_RELAYS_OFF, false);
  expect(await sent.catch(failureText)).toBe(failure);
});

test('a temporary control goes back to the controller as it was read', async () => {
  const { service, sent } = serviceWith(
    TemporaryControlService,
    'S0473255380010005A2002102501230ZZZ260Z010100ZZZZZZZ',
  );
  const { running, responseCode, settings } = await service.query(ZONE);
  expect({ running, responseCode }).toEqual({ running: true, responseCode: '00' });
  expect(settings).toMatchObject({ innet: '5', outnet: 'A', runSeconds: '30', breakSeconds: '60' });
  await service.startControl(ZONE, settings);
  expect(sent.map(({ message }) => message)).toEqual([
    '047131' + '0'.repeat(16) + '05admin' + '0'.repeat(10),
    '0471323255380010005A2102501230ZZZ26005adminZ010100ZZZZZ',
  ]);
});

test.each([
  'S0473255380010005A',
  'S0473255380010005A20',
  'S0473255380010005A2002102501230ZZZ260Z010100ZZ',
])('half an answer such as "%s" tells no settings', async (reply) => {
  const { service } = serviceWith(TemporaryControlService, reply);
  await expect(service.query(ZONE)).rejects.toThrow('回复数据不完整');
});

test.each([
  ['in their own place', '45678', '45'],
  ['behind everything else', '4567823', '23'],
])('extra nets stand %s', async (_, end, nets) => {
  const reply = 'S0473255380010005A2002102501230ZZZ260Z010100' + end;
  const { service } = serviceWith(TemporaryControlService, reply);
  const { settings } = await service.query(ZONE);
  expect(settings.ext1 + settings.ext2).toBe(nets);
  expect(settings.spare1 + settings.spare2 + settings.spare3).toBe('678');
});

test('the run times of a motor go along once they are set', async () => {
  const { service, sent } = serviceWith(NetLimitService, 'S016001023010250102750245');
  const state = await service.query(ZONE, 'read', '0');
  expect(state).toMatchObject({ netMaxStep: '30', netPercent: '50', maxtime: '45' });
  await service.update(ZONE, 'a', '30', '45');
  await service.query(ZONE, 'markStart', 'a');
  expect(sent.map(({ message }) => message)).toEqual([
    '016130000',
    '016137a230245',
    '016135a230245',
  ]);
});
