/*
 * Runs readDays over one January with a faked controller, once silent and once failing on some
 * days. The helper records which days were asked and how the progress went, so that the tests can
 * check the giving up and the naming of gaps.
 */
import { expect, test } from 'vitest';
import { readDailyHistory } from './daily-history';
import { readDays } from './read-days';
import { daysOf } from './ranges';

/**
 * Holds 32 days, not 31: daysOf adds the day after a range, here 20240201.
 */
const MONTH = daysOf('2024-01-01', '2024-01-31');

/** Reads January from a controller that answers so; rejecting with "timeout" is its silence. */
async function january(query: (day: string) => Promise<boolean>) {
  const asked: string[] = [];
  const progress: number[] = [];
  const { history, missing } = await readDays(MONTH, {
    query: async (day) => {
      asked.push(day);
      const isWhole = await query(day);
      return { history: readDailyHistory(day, '08:00:00 200^'), isWhole };
    },
    cancel: () => undefined,
    isWanted: () => true,
    progressed: (_, done) => progress.push(done),
  });
  return { asked, progress, records: history.moments.length, missing };
}

test('a controller that is off is not asked day by day, and its days are named as a range', async () => {
  const { asked, records, missing } = await january(() => Promise.reject('timeout'));
  // Three timeouts in a row end the asking. The bound leaves room for queries already under way by
  // then.
  expect(asked.length).toBeLessThan(10);
  expect([records, missing]).toEqual([0, ['20240101–20240201: timeout']]);
});

test('what is missing is named by its reason, the rest is there', async () => {
  const { progress, records, missing } = await january(async (day) => {
    if (/0[3-5]$|17$/.test(day)) throw 'error';
    return !day.endsWith('20');
  });
  expect(progress).toEqual(MONTH.map((_, i) => i + 1));
  // Of the 32 days four throw, which leaves 28 with one record each. The 20th is cut but still
  // counts.
  expect(records).toBe(28);
  expect(missing).toEqual(['20240103–20240105 20240117: error', '20240120: 回复数据不完整']);
});
