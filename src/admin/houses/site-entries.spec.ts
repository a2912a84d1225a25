/*
 * Checks the rules of the site list on plain arrays: filling up short records, saving, moving,
 * finding faults and merging two edited lists. The first sample site is longer than the editor
 * knows and the second is shorter, so both ways of completing a record are covered.
 */
import { expect, it } from 'vitest';
import {
  applyDeviceChangeToCache,
  entryFault,
  entryOf,
  mergedSites,
  moved,
  wholeSites,
} from './site-entries';

const VIDEO = '现场$http://camera/live$$$$$$,';
const sites = [
  ['10000001', '192.168.68.200', 'admin', '123456', '一号温室', '0', '20000001', VIDEO],
  ['0020', '192.168.68.201', 'admin', '123456'],
];

// The second site gains an empty name, type `0` and an empty last field; the eighth field of the
// first one stays.
it('completes short records and keeps the fields that it does not know', () => {
  expect(wholeSites(sites)).toEqual([
    sites[0],
    ['0020', '192.168.68.201', 'admin', '123456', '', '0', ''],
  ]);
});

it.each([
  ['a listed series', '10000001', 0],
  ['a series that is listed with leading zeros', '20', 1],
  ['a new series, whatever was selected', '10000009', 2],
])('saves %s in its place', (_, series, place) => {
  // Site 0 is selected throughout, yet the series decides: `20` equals `0020` as a number and goes
  // to place 1, while `10000009` matches nothing and is appended at place 2.
  const entry = { ...entryOf(sites[0]!), series, name: '新名' };
  const saved = applyDeviceChangeToCache(sites, entry, 0);
  expect(saved.place).toBe(place);
  // Holds only while the entry's keys keep the order of the stored fields.
  expect(saved.sites[place]!.slice(0, 7)).toEqual(Object.values(entry));
  expect(saved.sites[place]![7]).toBe(place === 0 ? VIDEO : undefined);
  expect(saved.sites.filter((_, i) => i !== place)).toEqual(sites.filter((_, i) => i !== place));
});

it('moves a site past its neighbour, but not over the ends', () => {
  expect(moved(sites, 0, 1)).toEqual([sites[1], sites[0]]);
  expect(moved(sites, 0, -1)).toBeUndefined();
  expect(moved(sites, 1, 2)).toBeUndefined();
});

it.each([
  [{ series: '' }, '请输入温室设备序列号'],
  [{ name: '', user: '' }, '请给温室设备命名'],
  [{ address: '' }, '请输入设备本地地址'],
  [{ user: '' }, '请输入温室用户'],
  [{ password: '' }, '请输入温室密码'],
  [{ type: '' }, '请选择控制类型'],
  [{ password: 'a#b' }, '不能包含 # |'],
  [{ name: 'a|b' }, '不能包含 # |'],
  [{}, undefined],
])('finds the fault of %o', (change, fault) => {
  expect(entryFault({ ...entryOf(sites[0]!), ...change })).toBe(fault);
});

/**
 * Turns `1a` into a site with series `1` and name `a`.
 */
const listed = (text: string) =>
  text.split(' ').map((site) => [site[0]!, '10.0.0.1', 'admin', 'pw', site.slice(1)]);

// In the sorting case `2b 1a` reverses the starting order, so the merged list follows mine; `3c`
// is not in mine and therefore goes last.
it.each([
  ['each renames another one', '1x 2b', '1a 2y', '1x 2y', []],
  ['one adds, the other takes out', '1a 2b 3c', '1a', '1a 3c', []],
  ['one sorts, the other adds', '2b 1a', '1a 2b 3c', '2b 1a 3c', []],
  ['both rename the same', '1x 2b', '1y 2b', '1x 2b', ['1']],
])('keeps what both have done to a list: %s', (_, mine, theirs, merged, disputed) => {
  const versions = { before: listed('1a 2b'), mine: listed(mine), theirs: listed(theirs) };
  expect(mergedSites(versions, 'mine')).toEqual({ sites: listed(merged), disputed });
});
