/*
 * Checks the pure functions that interpret what a zone's page receives: names handed over in the
 * address, the menu, screen files and the edition reply. Several of them return undefined for
 * unusable input, which tells the caller to turn to its next source.
 */
import { expect, test } from 'vitest';
import { isProEdition, isProForScreens } from './edition';
import { readMenu } from './zone-menu';
import { readHandedNames, variableNames } from './zone-names';
import { screenFileOf, screenText } from './zone-screens';

/**
 * The bare % at the end makes decodeURIComponent throw on the unencoded text, so that case covers
 * the fallback to reading the text as it is.
 */
const NAMES = '10000001^S00^风机1#风机2^外网#湿度%';

test.each([encodeURIComponent(NAMES), NAMES])('names handed over as "%s" are read', (text) => {
  expect(readHandedNames(text)).toEqual({
    relays: ['风机1', '风机2'],
    devices: ['外网', '湿度%'],
  });
});

test.each([null, '%E9%ZZ', '10000001^S00', '10000001^S00^##^##'])(
  '"%s" hands over no names',
  (text) => {
    expect(readHandedNames(text)).toBeUndefined();
  },
);

test('a relay is named by its place among the states, a curtain by its number', () => {
  const list = (kind: string) => Array.from({ length: 32 }, (_, i) => `${kind}${i}`);
  // The name file is spread last, so its label replaces the relay's own name for 8.48.4.
  const vars = { '8.48.4': '水帘1' };
  expect(variableNames({ relays: list('r'), devices: list('d'), vars })).toMatchObject({
    '8.48.2': 'r15',
    '8.48.4': '水帘1',
    '8.49.12': 'r8',
    '1.10': 'd9',
    '1.18': 'd24',
    '1.31': '温度℃',
  });
  // A relay beyond the end of the list gets an empty label instead of undefined.
  expect(variableNames({ relays: ['r0'], devices: [] })['8.48.1']).toBe('');
});

test.each([
  ['3', false, '', 'config/ui/main.json'],
  ['0', true, '', 'config/ui/main.json'],
  ['0', false, '', undefined],
  ['1', true, '', undefined],
  ['0', false, 'detail.mjson', 'config/ui/detail.mjson'],
] as const)(
  'a site of type %s (local: %s) with screen "%s" reads %s',
  (type, local, json, file) => {
    expect(screenFileOf({ type, local }, json)).toBe(file);
  },
);

test('a screen file loses its line breaks and end marks', () => {
  // The last four characters are cut off first, then the "^" that is left before the bracket is
  // removed.
  expect(screenText('{"list":^[]}^#$^')).toBe('{"list":[]}');
});

test('a menu takes its rows from the controller, and an empty one is a menu, too', () => {
  const text =
    'size=3^menu.1.name=水培参数^menu.1.file=shuipei.json^menu.2.name=第二屏^menu.2.file=detail.mjson^menu.3.name=开泵^menu.3.file={{0.2}}_15,^#$';
  expect(readMenu(text)).toEqual([
    { name: '水培参数', file: 'shuipei.json' },
    { name: '第二屏', file: 'detail.mjson' },
    { name: '开泵', file: '{{0.2}}_15,' },
  ]);
  // The difference matters to ZoneMenu: an empty list is truthy, so a stored one ends the loading,
  // while undefined makes it ask the controller.
  expect(readMenu('size=0^#$')).toEqual([]);
  expect([readMenu(''), readMenu('size=x^#$')]).toEqual([undefined, undefined]);
});

// The bare "pro" is where the two rules part: the menu does not take it for pro, a screen does.
test.each([
  ['    pro', true, true],
  ['S317pro', true, true],
  ['pro', false, true],
  ['S317std', false, false],
])('the edition reply "%s" means pro to the menu: %s, to a screen: %s', (reply, menu, screen) => {
  expect([isProEdition(reply), isProForScreens(reply)]).toEqual([menu, screen]);
});
