/*
 * Checks the texts exchanged with controllers: the LED title command and its replies, the relay
 * flags, and the path and lines of an SMS log. The services get a prepared reply from
 * `serviceWith`.
 */
import { expect, test } from 'vitest';
import { ConfigFileQueryService } from '@core/services/config-files';
import { ZONE, serviceWith } from '@core/testing/service';
import { failureText } from '@core/failure';
import { disabledRelaysText, readDisabledRelays } from './disabled-relays/disabled-relays';
import { LedTitleService } from './led-title/led-title.service';
import { readSmsLog, smsLogPath } from './sms/sms-log';

// Undefined means that the request succeeded. A bare "00" fails because the code has to stand
// behind a "^", and the one character in "S^0" is too short for a code.
test.each([
  ['S^00', undefined],
  ['00', '00'],
  ['S^01', 'S,01'],
  ['error', 'error'],
  ['S^0', '回复数据不完整'],
])(
  'a title goes out as it was typed, and %s is no success unless it says so',
  async (reply, why) => {
    const { service, sent } = serviceWith(LedTitleService, reply);
    expect(await service.request(ZONE, '0', ' 一号#').catch(failureText)).toBe(why);
    expect(sent).toMatchObject([{ message: '711#0#1# 一号#', channel: 'greenhouse' }]);
  },
);

/**
 * Counted from 1; in the list that is read from it, places 1 and 31 are true.
 */
const RELAYS_2_AND_32 = '01000000000000000000000000000001';

// The last case carries 36 flags, of which the four beyond relay 32 are dropped.
test.each([
  ['^010000034', RELAYS_2_AND_32],
  // The flags alone, though they begin like a head
  ['', RELAYS_2_AND_32],
  ['^', RELAYS_2_AND_32],
  ['S010000002', RELAYS_2_AND_32 + '1111'],
])('behind the head "%s" the flags are found whole', async (head, flags) => {
  const { service } = serviceWith(ConfigFileQueryService, `${head}${flags}#$`);
  const disabled = readDisabledRelays(await service.queryFlags(ZONE, 'config/auto/disable_1'));
  expect(disabledRelaysText(disabled)).toBe(RELAYS_2_AND_32 + '#$');
});

// The cut reply has a head and four flags but no closing "#$".
test('flags that are cut are no file, and an empty file disables nothing', async () => {
  const cut = serviceWith(ConfigFileQueryService, '^0100000340100');
  expect(await cut.service.queryFlags(ZONE, '').catch(failureText)).toBe('回复数据不完整');
  const empty = serviceWith(ConfigFileQueryService, '^010000000');
  expect(readDisabledRelays(await empty.service.queryFlags(ZONE, ''))).not.toContain(true);
});

// A short line gets empty fields, a fifth field is dropped, and blank lines and the end mark give
// no entry.
test('the log of a day is found in the folder of its month', () => {
  expect(smsLogPath('2024-05-01')).toBe('data/sms/202405/20240501.dat');
  expect(readSmsLog(['08:00|139|高温|成功|more', '', '09:00|138', '#$'])).toEqual([
    { time: '08:00', mobile: '139', content: '高温', result: '成功' },
    { time: '09:00', mobile: '138', content: '', result: '' },
  ]);
});
