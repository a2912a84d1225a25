/*
 * Runs reply texts through readZoneDetail and then zoneVariables, and checks what the screens get
 * under keys such as 1.31. The helper reply builds a complete text, in which a test replaces the
 * part it is about. Sensor values stay strings, while the first ten values, the relays and the
 * vapour figures are numbers.
 */
import { expect, test } from 'vitest';
import { readZoneDetail } from '@core/services/zone-detail';
import { zoneVariables } from './memory-variables';

/**
 * A group is its main value, a field that zoneVariables passes over, then its single sensors:
 * 235|1|235 puts 235 at 1.31 and again at 1.32, and leaves 1.33 undefined.
 */
const GROUPS = '235|1|235#618|1|618#450|1|450#12000|1|12000#210|1|210#355|1|355#120|1|120#30|1|30';
const VALUES = '182#555#25#0#0#0#0#0#0#0';
const reply = ({
  groups = GROUPS,
  values = VALUES,
  relays = '1000000000000000#0000000000000000',
}) => `00^0#1^${groups}^${values}^0#50#0#0#80#0#0#0#0#0#0^${relays}`;

test('a zone detail gives the variables of the screens', () => {
  const values = zoneVariables(readZoneDetail(reply({})));
  const shown = (...keys: string[]) => keys.map((key) => values.get(key));
  expect(shown('1.0', '1.1', '1.2')).toEqual([182, 555, 25]);
  // Inner net and roof vent
  expect(shown('1.11', '1.14')).toEqual(['50', '80']);
  // The addresses have light before CO2, the reply has it behind.
  expect(shown('1.31', '1.37', '1.44', '1.51')).toEqual(['235', '618', '12000', '450']);
  expect(shown('1.58', '1.65', '1.72', '1.79')).toEqual(['210', '355', '120', '30']);
  expect(shown('1.32', '1.33', '1.38', '1.45', '1.52')).toEqual(
    ['235', undefined, '618', '12000', '450'], // prettier-ignore
  );
  expect(shown('8.48.0', '9.48.0', '8.48.1', '8.49.0')).toEqual([1, 1, 0, 0]);
});

test('a sixth temperature sensor never hides the humidity', () => {
  // Sensors 1 to 6 go to 1.32 to 1.37, so the 6 lands on 1.37 first and the humidity 618 then
  // replaces it.
  const groups = GROUPS.replace('235|1|235', '235|1|1|2|3|4|5|6');
  const values = zoneVariables(readZoneDetail(reply({ groups })));
  expect([values.get('1.36'), values.get('1.37')]).toEqual(['5', '618']);
});

test('short lists leave zeros and gaps', () => {
  // The values split into two empty texts, which read as 0. The third is absent and gives NaN,
  // whereas an absent relay bit gives 0.
  const detail = readZoneDetail(reply({ values: '#', relays: '11#1' }));
  const values = zoneVariables(detail);
  expect([values.get('1.0'), values.get('1.2')]).toEqual([0, NaN]);
  expect([values.get('8.48.1'), values.get('8.48.12'), values.get('8.49.0')]).toEqual([1, 0, 1]);
});

test('the groups of larger controllers stay when a reply lacks them, their main values fall to 0', () => {
  // Eight groups and eleven fillers put the extra groups at indexes 19 and 20. That makes 21
  // groups, just enough for the check on more than 20.
  const large = `${GROUPS}${'#0'.repeat(11)}#7|1|8#9|1|10`;
  const first = zoneVariables(readZoneDetail(reply({ groups: large })));
  expect(['1.138', '1.139', '1.143', '1.144'].map((key) => first.get(key))).toEqual(
    ['7', '8', '9', '10'], // prettier-ignore
  );
  const second = zoneVariables(readZoneDetail(reply({})), first);
  expect(['1.138', '1.139', '1.143', '1.144'].map((key) => second.get(key))).toEqual(
    [0, '8', 0, '10'], // prettier-ignore
  );
});

test('air of 25 °C and 60 % holds 19 hPa of vapour and could take 1.27 kPa more', () => {
  // Main values are in tenths: 250 and 600 mean 25 °C and 60 %. Both results are multiplied by
  // 100, the deficit from kPa and the pressure from hPa.
  const groups = GROUPS.replace('235|1', '250|1').replace('618|1', '600|1');
  const values = zoneVariables(readZoneDetail(reply({ groups })));
  expect(values.get('1.24')).toBeCloseTo(126.7, 1);
  expect(values.get('1.23')).toBeCloseTo(1901.8, 1);
});

test.each(['00^0#1', reply({ groups: '235#618' }), reply({ relays: '1000000000000000' })])(
  'the incomplete detail "%s" is refused',
  (text) => expect(() => readZoneDetail(text)).toThrow(),
);
