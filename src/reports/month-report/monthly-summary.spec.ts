/*
 * Checks the month query against canned replies: what the days become, which message goes out, and
 * which replies reject.
 */
import { expect, test } from 'vitest';
import { ZONE, serviceWith } from '@core/testing/service';
import { MonthlySummaryQueryService } from './monthly-summary';

test('reads the days of a month, as many as have arrived', async () => {
  // Each measured value carries its length in front: 3185 is three characters, 185, read as 18.5,
  // and a lone 0 is no characters, read as 0. The light comes before the high and the low. The
  // second day breaks off and is left out.
  const days = '01' + '3185' + '3253' + '0' + '812345678' + '3302' + '3-15' + '02' + '3185' + '32';
  const { service, sent } = serviceWith(MonthlySummaryQueryService, `S05215${days}`);
  expect(await service.query(ZONE, '202410', 5)).toEqual([
    {
      date: '20241001',
      morning: 18.5,
      afternoon: 25.3,
      evening: 0,
      high: 30.2,
      low: -1.5,
      light: 12.345678,
    },
  ]);
  expect(sent.map(({ message }) => message)).toEqual(['05205admin6902413112024100115']);
});

test.each(['error', 'S010000000'])('the answer "%s" is no month without days', async (reply) => {
  const { service } = serviceWith(MonthlySummaryQueryService, reply);
  await expect(service.query(ZONE, '202410', 0)).rejects.toBeTruthy();
});
