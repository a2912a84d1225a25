/*
 * Checks merge on small files in shorthand. fileOf builds a property file from words, merge
 * combines the versions, and textOf turns the result back into words, so that a row of a table
 * reads like the lists it means. The first table has edits that go together, the second those that
 * clash. Ids have no shorthand, so the last test writes its files out.
 */
import { expect, test } from 'vitest';
import { merge } from './merge';
import { PropertyFile, readPropertyFile } from './property-file';

/** Makes a file of "A1 B2 on=1": a list of items A and B with the values 1 and 2, and a setting beside the list. */
function fileOf(text: string): PropertyFile {
  const words = text.split(' ').filter(Boolean);
  const items = words.filter((word) => !word.includes('='));
  // "A1 on=1" becomes g.size=1^g.1.name=A^g.1.value=1^on=1.
  return readPropertyFile(
    [
      `g.size=${items.length}`,
      ...items.map((item, i) => `g.${i + 1}.name=${item[0]}^g.${i + 1}.value=${item.slice(1)}`),
      ...words.filter((word) => word.includes('=')),
    ].join('^'),
  );
}

function textOf(file: PropertyFile): string {
  const items = Array.from({ length: file.count('g.') }, (_, i) => file.block(`g.${i + 1}.`));
  // This leaves out g.size, too; a wrong size shows as a missing or surplus item instead.
  const others = file.keys().filter((key) => !key.startsWith('g.'));
  return [
    ...items.map((item) => `${item.get('name')}${item.get('value')}`),
    ...others.map((key) => `${key}=${file.get(key)}`),
  ].join(' ');
}

// Items are paired by content and name, not by place alone. When B1 has moved up from second to
// first, my removal must hit the first place. D2 shares neither name nor value with A1 and is
// known as its new version only because it stands first, where A1 stood.
test.each([
  ['each changed another', 'A1 B1 C1', 'A2 B1 C1', 'A1 B1 C3', 'A2 B1 C3'],
  ['each added one', 'A1', 'A1 B1', 'A1 C1', 'A1 C1 B1'],
  ['both added the same', 'A1', 'A1 B1', 'A1 B1', 'A1 B1'],
  ['I removed one that has moved up', 'A1 B1 C1', 'A1 C1', 'B1 C1', 'C1'],
  ['I changed one that has moved up', 'A1 B1 C1', 'A1 B1 C2', 'B1 C1', 'B1 C2'],
  ['I renamed and changed one, they added one', 'A1 B1', 'D2 B1', 'A1 B1 C1', 'D2 B1 C1'],
  ['they removed one, I none', 'A1 B1', 'A1 B2', 'B1', 'B2'],
  ['settings beside the list', 'A1 on=1', 'A1 on=0', 'A2 on=1', 'A2 on=0'],
])('%s: both changes stay', (_, before, mine, theirs, expected) => {
  const versions = { before: fileOf(before), mine: fileOf(mine), theirs: fileOf(theirs) };
  // Without a winner theirs prevails, so an edit wrongly taken for a dispute would be missing from
  // the text as well.
  const { file, disputed } = merge(versions, 'g.');
  expect([textOf(file), disputed]).toEqual([expected, []]);
});

// D1 has the value of A1 and counts as A renamed, so A2 replaces it. C5 differs in both and is
// another item, so A2 goes in behind it.
test.each([
  ['changed by both', 'A1 B1', 'A2 B1', 'A3 B1', 'A2 B1', 'A3 B1', 'A'],
  ['removed by them', 'A1 B1', 'A2 B1', 'B1', 'B1 A2', 'B1', 'A'],
  ['removed by them, another in its place', 'A1', 'A2', 'C5', 'C5 A2', 'C5', 'A'],
  ['renamed by them', 'A1 B1', 'A2 B1', 'D1 B1', 'A2 B1', 'D1 B1', 'A'],
  ['removed by me', 'A1 B1', 'B1', 'A3 B1', 'B1', 'A3 B1', 'A'],
  ['added by both', 'A1', 'A1 B1', 'A1 B2', 'A1 B1', 'A1 B2', 'B'],
  ['a time', 'h=6 m=0', 'h=6 m=5', 'h=7 m=0', 'h=6 m=5', 'h=7 m=0', ''],
])('%s: it is asked whose stays', (_, before, mine, theirs, isMine, isTheirs, name) => {
  const versions = { before: fileOf(before), mine: fileOf(mine), theirs: fileOf(theirs) };
  expect(merge(versions, 'g.').disputed).toEqual([name]);
  expect(textOf(merge(versions, 'g.', 'mine').file)).toBe(isMine);
  expect(textOf(merge(versions, 'g.', 'theirs').file)).toBe(isTheirs);
});

test('ids stay with the items of the device, and none comes to mean two', () => {
  const read = (text: string) => readPropertyFile(text);
  const before = read('g.size=1^g.1.name=A^g.1.id=5');
  const mine = read('g.size=1^g.1.name=A^g.1.id=5^g.1.value=2');
  // The ids 5 and 7 differ, but ids are not compared: theirs counts as unchanged, takes my value
  // and keeps its 7.
  const changed = merge({ before, mine, theirs: read('g.size=1^g.1.name=A^g.1.id=7') }, 'g.').file;
  expect([changed.get('g.1.id'), changed.get('g.1.value')]).toEqual(['7', '2']);
  const replaced = read('g.size=1^g.1.name=C^g.1.id=5^g.1.value=9');
  // C now holds id 5. My A wins the dispute and is added as the second item, but without its id,
  // which would otherwise refer to both.
  const both = merge({ before, mine, theirs: replaced }, 'g.', 'mine').file;
  expect([both.get('g.1.id'), both.get('g.2.name'), both.get('g.2.id')]).toEqual([
    '5',
    'A',
    undefined,
  ]);
});
