import { expect, test } from 'vitest';
import { curtainOf, numberOf, readDailyRecords, relayOf, textOf } from './daily-history';

const fields = (count: number, values: Record<number, string> = {}) =>
  Array.from({ length: count }, (_, i) => values[i] ?? '0').join('\t');

test('a day is read record by record, whatever stands between them', () => {
  const text =
    '^08:15:00 235\t618^^8:30:00 236\t1^time temp\t2^ 08:45:10  \t7^08:50:00x 1\t3^\t09:00:00 1';
  const records = readDailyRecords('20240501', text);
  expect(records.map(({ time, data }) => [time, data[1]])).toEqual([
    ['08:15:00', '618'],
    ['08:45:10', '7'],
  ]);
  expect(records.map(({ temperature }) => temperature)).toEqual([23.5, undefined]);
  expect(readDailyRecords('20240501', '')).toEqual([]);
});

test('relays are on or off, curtains have their opening, old records have neither', () => {
  const outputs = { 38: '1#0#1', 39: '0#1', 40: '0#50##x' };
  const [record, old] = readDailyRecords(
    '20240501',
    `${fields(41, { 0: '08:00:00 1', ...outputs })}^${fields(40, { 0: '08:01:00 1', ...outputs })}`,
  );
  expect([0, 1, 2, 7, 8, 9, 31].map((relay) => relayOf(record!, relay))).toEqual([
    10, 0, 10, 0, 0, 10, 0,
  ]);
  expect([1, 2, 3, 11].map((curtain) => curtainOf(record!, curtain))).toEqual([
    50,
    0,
    undefined,
    undefined,
  ]);
  expect([relayOf(old!, 0), curtainOf(old!, 1)]).toEqual([undefined, undefined]);
});

test('an empty field is 0, a missing one and one that is no number are gaps', () => {
  const [record] = readDailyRecords('20240501', '08:00:00 1\t\t12000\t' + fields(19, { 17: '--' }));
  expect(numberOf(record!, 'humidity', 10)).toBe(0);
  expect(textOf(record!, 'light')).toBe('12000');
  expect(numberOf(record!, 'airTemperature', 10)).toBeUndefined();
  expect(numberOf(record!, 'par')).toBeUndefined();
});
