/*
 * Checks the exact text that three services send, and what one of them makes of a refusal.
 * `serviceWith` takes the reply to give and returns the service together with the list of messages
 * it sent.
 */
import { expect, test } from 'vitest';
import { serviceWith } from '../testing/service';
import { TaskControlService, WaterJobUpdateService } from './configuration-commands';
import { SerialDetailQueryService } from './zone-queries';

test('a zone detail is asked for by user and zone', async () => {
  const { service, sent } = serviceWith(SerialDetailQueryService, 'S00^');
  await service.inquiry('10000001', 'admin', '2');
  expect(sent).toMatchObject([{ message: '31005admin12', series: '10000001' }]);
});

test('a refused task control brings the reason', async () => {
  const { service, sent } = serviceWith(TaskControlService, 'S017010015没有该任务');
  // The 0015 in the reply counts UTF-8 bytes: the reason has five characters of three bytes each.
  expect(await service.update('10000001', '1', 3, 'stop')).toEqual({
    responseCode: '01',
    reason: '没有该任务',
  });
  expect(sent[0]?.message).toBe('01711131');
});

test('a job goes out without a closing mark', async () => {
  const { service, sent } = serviceWith(WaterJobUpdateService, 'S014000000');
  const job = new Map([
    ['job.end', 'x'],
    ['job.days', 'y'],
  ]);
  await service.update('1', '1', '1', '20240101', job, 'add');
  // 0009 is the length of `job.end=x`, with no "^" counted or sent; `job.days` stays out.
  expect(sent[0]?.message).toBe('014111 202401010009job.end=x11010');
});
