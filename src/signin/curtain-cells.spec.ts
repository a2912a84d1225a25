import { expect, it } from 'vitest';
import { buildCurtainItems } from './curtain-cells';

const relays = Array<string>(32).fill('');
const named: [number, string][] = [
  [9, '外网进'],
  [11, '内网进'],
  [13, '内保温进'],
  [15, '湿帘膜收'],
  [17, '天窗开'],
  [19, '幕布5进'],
  [22, '幕布1进'],
  [24, '幕布2进'],
  [26, '幕布3进'],
];
for (const [relay, name] of named) relays[relay] = name;

const namesFor = (changes: Record<number, string>) =>
  buildCurtainItems(Object.assign([...relays], changes), []).map((cell) => cell.name);

it('names curtains by their relays, without the direction', () => {
  const expected = '外网 内网 内保温 天窗 湿帘膜 幕布5 幕布1 幕布2 幕布3 幕布4 幕布6'.split(' ');
  expect(namesFor({})).toEqual(expected);
});

it('tells apart what the direction alone distinguishes, and names what has no name', () => {
  const names = namesFor({ 11: '外网退', 13: ' ', 19: '开', 22: 'null' });
  expect(names.slice(0, 7)).toEqual(['外网', '外网退', '网3', '天窗', '湿帘膜', '开', '网7']);
});

it.each([
  ['12.34', '12.3', true],
  ['40', '40', true],
  ['0', '0', false],
  ['150', '0', false],
  ['65535', '0', false],
  ['-5', '0', false],
  ['x', '0', false],
  [undefined, '0', false],
])('shows a reported position of %s as %s', (reported, value, active) => {
  const [first] = buildCurtainItems([], reported === undefined ? [] : [reported]);
  expect(first).toMatchObject({ value, active });
});
