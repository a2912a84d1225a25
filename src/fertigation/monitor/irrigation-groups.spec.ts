/*
 * Runs the group services against fixed replies and checks both what they make of them and the
 * exact message they send. The last test takes a shown time through reading and writing.
 */
import { expect, it } from 'vitest';
import { deviceOf } from '@core/device';
import { serviceWith } from '@core/testing/service';
import {
  GardenStatusQueryService,
  GroupStatusQueryService,
  IrrigationJobCancelService,
  LastIrrigationTimeUpdateService,
} from './irrigation-groups';
import { lastTimeText, readLastTime } from './last-time';

const machine = deviceOf({ series: '20000001', usercode: 'admin' });

// In the reply 000 is an empty first field, 11 a size of 1, 0 the manual flag and 11 the id 1; 06
// is the length of 东区 in UTF-8 bytes.
it('reads all groups of a machine', async () => {
  const reply = 'S456000001101106东区21720240512 08:30:00110011001000100010';
  const { service, sent } = serviceWith(GardenStatusQueryService, reply);
  expect(await service.send(machine)).toEqual({
    isManual: false,
    groups: [{ id: '1', name: '东区', last_start_time: '0512 08:30:00' }],
  });
  expect(sent[0]).toMatchObject({ message: '45605admin' });
});

// The reply ends in 12 for two valves, then 11 13 1 and 11 14 0: board 1 with index 3 open and
// index 4 closed.
it('reads a group with its valves', async () => {
  const reply =
    'S45500232353618512000225034505120003345331243550434001105-12 08:301105-12 08:400808:30:00121113111140';
  const { service, sent } = serviceWith(GroupStatusQueryService, reply);
  expect(await service.send(machine, '1')).toMatchObject({
    state: '2',
    radi_intensity: '12000',
    radiation: '345',
    soil_humi: '3550',
    last_soil_humi: '3400',
    last_irri_end_time: '05-12 08:40',
    valves: [
      { key: '1_3', isOpen: true },
      { key: '1_4', isOpen: false },
    ],
  });
  // Code 455, then each value behind its length: 05 admin, 1 1.
  expect(sent[0]?.message).toBe('45505admin11');
});

it('has skipped a job or changed a time only when the machine says so', async () => {
  const skip = serviceWith(IrrigationJobCancelService, 'S45801');
  await expect(skip.service.send(machine, '1')).rejects.toMatchObject({ code: '01' });
  const change = serviceWith(LastIrrigationTimeUpdateService, 'S45700');
  await change.service.send(machine, '1', '20200512 08:30:00');
  expect(change.sent[0]?.message).toBe('45705admin111720200512 08:30:00');
});

it('sends the last time as it is shown', () => {
  expect(lastTimeText(readLastTime('05-12 08:40'))).toBe('20200512 08:40:00');
  expect(lastTimeText(readLastTime(''))).toBeUndefined();
});
