/*
 * Checks how the text of a day becomes a history of records, and how single values are read from
 * it by record number. Records are separated by "^" and their fields by tabs, with the time and
 * the temperature sharing the first field. NaN stands for a gap throughout, so that it differs
 * from a real 0. The last test goes through queryDay and also checks whether the reply arrived
 * whole.
 */
import { expect, test } from 'vitest';
import { ConfigFileQueryService } from '@core/services/config-files';
import { ZONE, serviceWith } from '@core/testing/service';
import {
  curtainOf,
  joinDays,
  queryDay,
  readDailyHistory,
  readerOf,
  relayOf,
  timeOf,
} from './daily-history';

const fields = (count: number, values: Record<number, string> = {}) =>
  Array.from({ length: count }, (_, i) => values[i] ?? '0').join('\t');

const read = (text: string) => readDailyHistory('20240501', text);
const timesOf = (history: ReturnType<typeof read>) =>
  Array.from(history.moments, (_, record) => timeOf(history, record).time);

test('a day is read record by record, whatever stands between them', () => {
  // Two records count. The others drop out for a one-digit hour, a heading instead of a time, an
  // "x" behind the time and a tab before it. Spaces around a time do no harm, but 08:45:10 has no
  // temperature and gives NaN.
  const history = read(
    '^08:15:00 235\t618^^8:30:00 236\t1^time temp\t2^ 08:45:10  \t7^08:50:00x 1\t3^\t09:00:00 1',
  );
  expect(timesOf(history)).toEqual(['08:15:00', '08:45:10']);
  expect([0, 1].map((record) => readerOf('humidity')(history, record))).toEqual([618, 7]);
  expect([0, 1].map((record) => readerOf('temperature', 10)(history, record))).toEqual([23.5, NaN]);
  expect(timesOf(read(''))).toEqual([]);
});

test('relays are on or off, curtains have their opening, old records have neither', () => {
  // Field 38 starts at relay 0 and field 39 at relay 8, so "0#1" switches relay 9 on. On reads as
  // 10, not 1. In field 40 the curtain's number is its place counted from 0: curtain 1 has 50.
  const outputs = { 38: '1#0#1', 39: '0#1', 40: '0#50##x' };
  const history = read(
    `${fields(41, { 0: '08:00:00 1', ...outputs })}^${fields(40, { 0: '08:01:00 1', ...outputs })}`,
  );
  expect([0, 1, 2, 7, 8, 9, 31].map((relay) => relayOf(history, 0, relay))).toEqual([
    10, 0, 10, 0, 0, 10, 0,
  ]);
  expect([1, 2, 3, 11].map((curtain) => curtainOf(history, 0, curtain))).toEqual([50, 0, NaN, NaN]);
  // The second record ends before field 40. Its relays are gaps, too, although fields 38 and 39
  // are there.
  expect([relayOf(history, 1, 0), curtainOf(history, 1, 1)]).toEqual([NaN, NaN]);
});

test('an empty field is 0, a missing one and one that is no number are gaps', () => {
  // The first three fields are written out, so index 17 of the rest is field 20 of the record,
  // which ends with field 21.
  const history = read('08:00:00 1\t\t12000\t' + fields(19, { 17: '--' }));
  expect(readerOf('humidity', 10)(history, 0)).toBe(0);
  expect(readerOf('writtenLight')(history, 0)).toBe(12000);
  expect(readerOf('airTemperature', 10)(history, 0)).toBeNaN();
  expect(readerOf('par')(history, 0)).toBeNaN();
});

test('days are joined in the order of their times, and no digit gets lost', () => {
  // The later time stands first to show that records are sorted. 235.67 has no exact 32-bit float,
  // so storing it in one would fail the comparison below.
  const day = read('09:00:00 235.67^08:00:00 -15^');
  const history = joinDays([day, readDailyHistory('20240502', '00:00:01 16777215^')]);
  expect(timesOf(history)).toEqual(['08:00:00', '09:00:00', '00:00:01']);
  expect(timeOf(history, 2).day).toBe('20240502');
  expect([0, 1, 2].map((record) => readerOf('temperature')(history, record))).toEqual([
    -15, 235.67, 16777215,
  ]);
});

/**
 * Each record has 17 characters with its end mark, 34 together, which is the number that closes
 * the header S010000034.
 */
const WHOLE = '08:00:00 281\t600^08:01:00 282\t601^';

// A text shorter than its header says is cut, and its unfinished last record is left out. A longer
// one, 34 characters for an announced 30, still counts as whole. Cut after 17 characters, the text
// ends cleanly, and just the length tells that a record is lacking.
test.each([
  ['that ends with its last record', `S010000034${WHOLE}`, 2, true],
  ['whose last record nothing ends', `S010000033${WHOLE.slice(0, -1)}`, 2, true],
  ['whose length is counted otherwise', `S010000030${WHOLE}`, 2, true],
  ['cut within a number', `S010000034${WHOLE.slice(0, -6)}`, 1, false],
  ['cut between two records', `S010000034${WHOLE.slice(0, 17)}`, 1, false],
  ['cut within its first record', `S010000034${WHOLE.slice(0, 10)}`, 0, false],
])('a day %s', async (_, reply, records, isWhole) => {
  const { service } = serviceWith(ConfigFileQueryService, reply);
  const day = await queryDay(service, ZONE, '20240501');
  expect([day.history.moments.length, day.isWhole]).toEqual([records, isWhole]);
});
