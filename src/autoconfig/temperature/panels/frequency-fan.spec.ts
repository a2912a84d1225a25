/*
 * Checks that a fan's typed values survive storing and reading in both editions, and which inputs
 * are refused.
 */
import { expect, it } from 'vitest';
import { filledStore } from '../../store/testing/filled-store';
import { frequencyFanFault, readFrequencyFan, writeFrequencyFan } from './frequency-fan';

const PERIOD = 'rule.1.group.3.';

// The two values use different scales: 25.5 °C is stored as 255, 30 Hz as 3000.
it.each(['standard', 'pro'] as const)('%s: the fan of a period reads back as typed', (edition) => {
  const store = filledStore(edition, '');
  const fan = { start_temp: '25.5', stop_frequency: '30' };
  store.edit((draft) => writeFrequencyFan(draft, PERIOD, fan));
  expect(store.get(`${PERIOD}target_temperature`)).toBe('255');
  expect(store.get(`${PERIOD}stop_frequency`)).toBe('3000');
  expect(readFrequencyFan(store, PERIOD)).toEqual(fan);
});

// The temperature is checked first, so two empty fields report only that. It may be negative, the
// frequency may not, though 0 Hz passes.
it.each([
  ['', '', '请输入启动温度!'],
  ['25a', '30', '请输入启动温度!'],
  ['25', ' ', '请输入停止频率!'],
  ['25', '-1', '请输入停止频率!'],
  ['-2', '0', undefined],
])('%j °C and %j Hz: %s', (start_temp, stop_frequency, fault) => {
  expect(frequencyFanFault({ start_temp, stop_frequency })).toBe(fault);
});
