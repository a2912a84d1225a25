/*
 * Checks that a record survives the way into editable text and back, and that faulty text is
 * refused with the line and the reason.
 */
import { expect, it } from 'vitest';
import { getOperateString, loadFromMem } from './operation-data';

const record = 'A/40/10,B/60/30|广告/30,人工/10|营销投入量/销售量,1月/2/2.6,2月/4.9/5.9';

it('shows a record in columns, and reads it back', () => {
  const text = loadFromMem(record);
  const column = (piece: string) => piece.padEnd(20);
  const lines = text.split('\n');
  expect(lines.slice(0, 3)).toEqual([
    '#渠道   收入  成本',
    '#-----------------------------',
    column('A') + column('40') + column('10'),
  ]);
  expect(lines.slice(-4)).toEqual([
    '#' + ' '.repeat(19) + column('营销投入量') + column('销售量'),
    column('1月') + column('2') + column('2.6'),
    column('2月') + column('4.9') + column('5.9'),
    '',
  ]);
  // The repeated heading starts with `#` and comes before the first row, so it is skipped as a
  // comment.
  expect(getOperateString(text)).toBe(record);
});

it('knows the empty record, and one that ends early', () => {
  expect(loadFromMem('')).toBe('');
  expect(getOperateString('', 'kept')).toBe('kept');
  // Without a third section the record has two parts and no `|` at its end.
  expect(getOperateString('#\nA 1 2\n#\nB 3\n')).toBe('A/1/2|B/3');
});

const head = '#\nA 1 2\n#\nB 3\n#\nx y\n#\n';

it.each([
  ['#\n#\nA 1\n', '第2行-数据不正确，格式：渠道名称   收入   成本(空格可以多个)\n[A 1]'],
  ['A 1 b', '第0行-数据不正确,第2个不是数字，格式：渠道名称   收入   成本(空格可以多个)\n[A 1 b]'],
  ['A 1 2\n#\nB 3 4', '第2行-数据不正确，格式：投入项目  投入(空格可以多个)\n[B 3 4]'],
  ['A 1 2\n#\nB b', /^第2行-.*\n\[B b\]$/s],
  [`${head}1月 2`, '第7行-数据不正确，数量不符合数据序列定义\n[1月 2]n=2,item=2'],
  [`${head}1月 2 b`, '第7行-数据不正确,第2个不是数字\n[1月 2 b]'],
  [`${head}1月 2 3\n# 4`, /^第8行/],
  ['A|B 1 2', /^第0行/],
])('says what is wrong with "%s"', (text, message) => {
  expect(() => getOperateString(text)).toThrow(message);
});
