/*
 * Checks how a page definition becomes variable keys, shapes and tap zones, as plain data without
 * a canvas. Most cases pass one element through `draw`, which doubles every measure, so expected
 * numbers are in pixels and not in the definition's units.
 */
import { expect, test } from 'vitest';
import { clickZones, pageShapes, pickRow, valueText, zoneAt } from './page-drawing';
import { CanvasElement, memoryKey, memoryKeys, readScreenFile } from './screen-file';

const box = { x: '10', y: '0', width: '40', height: '100' };
/**
 * An offset below 0 is left out of the key, so this is '1.11', the key under which `draw` stores
 * its value.
 */
const variable = { zone: '1', address: '11', offset: '-1' };

function draw(element: CanvasElement, value?: string, names = {}) {
  const values = new Map([['1.11', value]]);
  const page = { base: { width: 600, height: 300 }, element: [element] };
  return pageShapes(page, 2, { values, names });
}

test('a variable is named as the file writes it, without an offset below 0', () => {
  expect(memoryKey({ zone: 1, address: '031', offset: '-1' })).toBe('1.031');
  expect(memoryKey({ zone: '8', address: '48', offset: '0' })).toBe('8.48.0');
});

test('a page asks for each variable that it shows once, meters included', () => {
  const element = [
    { type: '2', text: '@1.31' },
    { type: '3', ...variable },
    { type: '5', ...variable },
    { type: '6', zone: '1', address: '37', offset: '-1' },
  ];
  expect(memoryKeys({ base: { width: 1, height: 1 }, element })).toEqual(['1.11', '1.37']);
});

test('a text that describes no screens is refused', () => {
  expect(() => readScreenFile('{"titlename":""}')).toThrow();
});

// 15 stops at key 20 and steps back one row. -5 has no row before it and keeps the first; NaN
// matches no comparison and falls to the last.
test.each([
  [10, 'second'],
  [15, 'second'],
  [25, 'third'],
  [-5, 'first'],
  [NaN, 'third'],
])('in a table of 0, 10 and 20 the value %s finds the %s row', (value, row) => {
  const rows = [
    { k: '0', v: 'first' },
    { k: 10, v: 'second' },
    { k: '20', v: 'third' },
  ];
  expect(pickRow(rows, ({ k }) => k, value)?.v).toBe(row);
});

// A scale of 1 leaves the value untouched, so '0235' keeps its zero. 1.005 is stored slightly
// below that number, hence '1.00'.
test.each<[CanvasElement, string | undefined, string]>([
  [{ scale: '10' }, '235', '23.5'],
  [{ scale: '10', decimal: '2' }, '235', '23.50'],
  [{ decimal: '2' }, '1.005', '1.00'],
  [{ scale: '1' }, '0235', '0235'],
  [{ scale: '10' }, 'abc', 'NaN'],
  [{ scale: '10' }, '', '0'],
  [{ text: '--' }, undefined, '--'],
  [{}, undefined, ''],
  [{ tranfer: '1', trfdata: [{ k: 0, v: '关' }, { k: 1, v: '开' }] }, '1', '开'], // prettier-ignore
])('%j shows %s as "%s"', (element, value, text) => {
  expect(valueText(element, value)).toBe(text);
});

// At 50 % upwards, 50 of 100 units are filled from y 50, which doubles to y 100 and height 100. A
// divisor of 0 counts as 1.
test.each([
  ['0', '50', '1', { x: 20, y: 100, width: 80, height: 100 }],
  ['0', '500', '10', { x: 20, y: 100, width: 80, height: 100 }],
  ['1', '12.5', '1', { x: 20, y: 0, width: 80, height: 25 }],
  ['2', '25', '0', { x: 20, y: 0, width: 20, height: 200 }],
  ['3', '25', '1', { x: 80, y: 0, width: 20, height: 200 }],
])('a bar of direction %s at %s with divisor %s', (direction, value, scale, level) => {
  const bar = {
    type: '5',
    ...box,
    ...variable,
    direction,
    scale,
    color: 'lime',
    basecolor: '#333',
  };
  const ground = { kind: 'fill', color: '#333', x: 20, y: 0, width: 80, height: 200 };
  expect(draw(bar, value)).toEqual([ground, { kind: 'fill', color: 'lime', ...level }]);
  expect(draw(bar)).toEqual([ground]);
  expect(draw({ ...bar, nobackground: '1' }, value)).toHaveLength(1);
});

// Size 10.4 doubles to 20.8 and is floored to 20; the two wide characters count 4 units, giving a
// length of 80.
test.each([
  ['0', 20 + 40 - (4 * 20) / 4],
  ['1', 20],
  ['2', 20 + 80 - 4 * 20],
])('a text of alignment %s starts at %s', (textAlign, x) => {
  const element = { type: '2', ...box, text: '@name', fontSize: '10.4', textAlign, fontBold: '1' };
  const text = { kind: 'text', text: '温度', x, y: 105, font: 'bold 20px sans-serif' };
  expect(draw(element, '', { name: '温度' })).toMatchObject([text]);
});

test('a text without alignment is not drawn', () => {
  expect(draw({ type: '2', ...box, text: 'a', fontSize: '10' })).toEqual([]);
});

test('the earlier of two overlapping zones takes the tap, its edges included', () => {
  const picture = { type: '1', ...box, picName: 'on.png', clickable: '1' };
  const element = [
    { ...picture, picName: 'fan.gif', action: '{{0.2}}_15,', name: '开泵' },
    { ...picture, width: '80', acttype: '1', ui: '/auto-config' },
  ];
  // At scale 2 the zones span x 20 to 100 and 20 to 180, so 100 still hits the first.
  const zones = clickZones({ base: { width: 600, height: 300 }, element }, 2, new Map());
  expect(zoneAt(zones, 100, 200)).toMatchObject({ acttype: '0', action: '{{0.2}}_15,' });
  expect(zoneAt(zones, 101, 200)).toMatchObject({ acttype: '1', ui: '/auto-config' });
  expect(zoneAt(zones, 181, 200)).toBeUndefined();
});
