/*
 * Runs device texts through `readPropertyFile` and `edit`, and checks both what changed and what
 * had to stay. Each edit works on a copy of the entries, so the file that was read can still be
 * compared with the result afterwards.
 */
import { expect, test } from 'vitest';
import { readPropertyFile } from './property-file';

test('a file is written back with its change and all that stood beside it', () => {
  const file = readPropertyFile('note=1#棚=a^group.size=1^group.1.name=东区^^#$');
  const changed = file.edit((draft) => draft.set('group.1.name', '西区'));
  expect(file.get('note')).toBe('1');
  expect(changed.toText()).toBe('note=1#棚=a^group.size=1^group.1.name=西区');
  expect(file.get('group.1.name')).toBe('东区');
  // `get` already returns "1", so `set` leaves the entry alone. Writing a plain "1" would lose the
  // remark "#棚=a".
  expect(file.edit((draft) => draft.set('note', '1')).toText()).toContain('note=1#棚=a^');
});

test('a value that would write other settings is refused', () => {
  const file = readPropertyFile('');
  expect(() => file.edit((draft) => draft.set('name', 'a^group.size=0'))).toThrow();
});

test('an item is removed whole, those behind it move up, and item 10 is not item 1', () => {
  const names = Array.from({ length: 11 }, (_, i) => `g.${i + 1}.name=${i + 1}`);
  const file = readPropertyFile(['g.size=11', ...names, 'g.2.iot.seq=7'].join('^'));
  // Items 2 to 11 are copied one place down, then block 11 is removed. Each target block is
  // emptied first, so the old `g.2.iot.seq` does not survive under the new item 2.
  const changed = file.edit((draft) => draft.removeItem('g.', 1));
  expect(changed.count('g.')).toBe(10);
  expect(changed.block('g.1.').toText()).toBe('name=2^iot.seq=7');
  expect(changed.get('g.10.name')).toBe('11');
  expect(changed.get('g.11.name')).toBeUndefined();
  expect(changed.get('g.2.iot.seq')).toBeUndefined();
});

// The first three sizes are unreadable and no items stand there, which gives 0. The last is capped
// at the number of entries, 1.
test.each(['', 'x', '-1', '99999999999'])('a list of "%s" items stops no page', (size) => {
  expect(readPropertyFile(`g.size=${size}`).count('g.')).toBeLessThan(2);
});

// Without a readable size the highest item number counts, so 12 stands despite gaps, and an item 0
// adds one: 1 + 1 = 2. A readable size of 0 wins over left-over entries.
test.each([
  ['g.2.name=b^g.1.name=a^g.hour=5', 2],
  ['g.size=^g.1=a^g.2=b^g.12=c', 12],
  ['g.0.name=a^g.1.name=b', 2],
  ['g.size=0^g.1.name=left over', 0],
])('a list without its size is as long as what stands there: %s', (text, count) => {
  expect(readPropertyFile(text).count('g.')).toBe(count);
});
