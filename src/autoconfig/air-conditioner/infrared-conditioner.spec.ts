/*
 * Checks how infrared units are read, edited and written, how their state is put into words, and
 * which settings are refused. One scenario removes, changes and adds units and is then stored in
 * either edition, so that the two results can be compared; the other tests call the helpers
 * directly.
 */
import { expect, test } from 'vitest';
import { IrAcStatus } from '@core/services/configuration-commands';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import {
  hasAddress,
  readConditioners,
  settingsFault,
  startFault,
  statusText,
  withStatus,
  writeConditioners,
} from './infrared-conditioner';

const unit = (address: string) => ({
  address,
  name: `空调${address}`,
  temp: '24',
  model: '1',
  wind: '2',
});

const ADDED = { ...unit('9'), temp: '30', status: '' };

function afterSubmit(edition: ConfigStore['edition']): ConfigStore {
  const text =
    edition === 'pro'
      ? JSON.stringify({ irac: ['3', '4', '5'].map((one) => ({ ...unit(one), maker: one })) })
      : ['3', '4', '5']
          .flatMap((one, i) =>
            Object.entries(unit(one)).map(([key, value]) => `irac.${i + 1}.${key}=${value}^`),
          )
          .join('') + 'irac.size=3^';
  const store = filledStore(edition, text);
  const read = readConditioners(store);
  const changed = { ...read.values[2]!, temp: '18' };
  // Position 1 is unit 4, which goes. The match on "05" finds unit 5, so the changed copy takes
  // its place instead of becoming a further entry. Unit 9 matches nothing and is appended: the
  // list ends as 3, 5, 9.
  const list = read.remove(1).add(changed, hasAddress('05')).add(ADDED, hasAddress('9'));
  store.edit((draft) => writeConditioners(draft, list, edition));
  return store;
}

// `maker` is a key that the page does not know. It has to move up with unit 5, whose temperature
// stays 24 although 18 was typed, because this edition writes address and name alone.
test('pro: a unit takes along how it runs, and a new one gets its address and name alone', () => {
  const { irac } = JSON.parse(afterSubmit('pro').text());
  expect(irac).toEqual([
    { ...unit('3'), maker: '3' },
    { ...unit('5'), maker: '5' },
    { address: '9', name: '空调9' },
  ]);
});

test('standard: everything is written', () => {
  const store = afterSubmit('standard');
  expect(store.get('irac.size')).toBe('3');
  expect(['irac.2.address', 'irac.2.temp', 'irac.3.temp'].map((key) => store.get(key))).toEqual([
    '5',
    '18',
    '30',
  ]);
});

/**
 * Parts left out at the end come out as undefined, so six parts give a report without a fault. A
 * trailing comma gives an empty fault, which still adds the fault line.
 */
const report = (text: string): IrAcStatus => {
  const [address, status, mode, temperature, wind, power, fault] = text.split(',');
  return { address, status, mode, temperature, wind, power, fault } as IrAcStatus;
};

test.each([
  ['3,0,1,24,2,1', '状态:自动,模式:制冷,温度:24℃,风速:中,当前开机'],
  ['3,2,0,26,0,0,E5', '状态:手动关,模式:自动,温度:26℃,风速:自动,当前关机,\n异常:E5'],
  ['3,7,,26,9,,', ',,温度:26℃,风速:,,\n异常:'],
])('%s reads as %s', (text, expected) => {
  expect(statusText(report(text))).toBe(expected);
});

test('a unit needs a mode that the page shows, and a temperature that is a number', () => {
  const settings = { ...unit('3'), temp: '40' };
  expect(startFault(settings)).toBeUndefined();
  expect(startFault({ ...settings, model: '7' })).toBe('请选择模式');
  expect(settingsFault({ ...settings, temp: '' })).toBeUndefined();
  expect(settingsFault({ ...settings, temp: '2o' })).toBe('请输入温度');
});

// "03" equals "3" as a number, so the report goes to position 1 and the second unit 3 at position
// 2 stays without a status.
test('of two units with one address the first gets the status; unknown ones change nothing', () => {
  const store = filledStore('pro', JSON.stringify({ irac: [unit('4'), unit('3'), unit('3')] }));
  const list = withStatus(readConditioners(store), [report('8,0'), report('03,0')]);
  expect(list.values.map(({ status }) => status !== '')).toEqual([false, true, false]);
});
