/*
 * Checks the warehouse messages and the pure functions on its tables, without a real cloud.
 * serviceWith builds a service that gets a fixed reply and records what it sent, so the tests
 * compare whole messages and the failures that replies turn into. The remaining tests feed small
 * tables to the functions for lookup, new codes, sorting and merging, and mix numbers with texts
 * because codes come as both.
 */
import { expect, test } from 'vitest';
import { serviceWith } from '@core/testing/service';
import { failureText } from '@core/failure';
import { entryOf, goodsTables, highestCode, mergedEntry } from './goods-tables';
import { codeToSend, sortedTable } from './parameters/parameter-table';
import {
  CHANGE,
  NameSearchService,
  ParameterQueryService,
  ParameterUpdateService,
  StockOutService,
  StockQueryService,
  StockStoreService,
} from './warehouse-messages';

const PARTS = { store: 1, rack: 3, goods: 12, usercode: '' };

test('each message for the warehouse goes to the cloud itself', async () => {
  // Accepted since "00" follows the lead character and three more, which are skipped without a
  // look at what they say.
  const done = 'Sxyz00';
  // Has no code, which read() takes as "00"; "Data" also needs its key lowered to be found.
  const found = 'S702{"Data":[]}';
  const store = serviceWith(StockStoreService, done);
  const out = serviceWith(StockOutService, done);
  const update = serviceWith(ParameterUpdateService, done);
  const tables = serviceWith(ParameterQueryService, found);
  const stock = serviceWith(StockQueryService, found);
  const names = serviceWith(NameSearchService, found);

  await store.service.store({ ...PARTS, reason: 2, num: '5' });
  await store.service.delete({ ...PARTS, usercode: 'u1' });
  await out.service.deliver({ ...PARTS, reason: '1', num: '2' });
  await update.service.update(3, { p_value: 13, p_desc: 'bolt' }, CHANGE.add);
  await tables.service.query([1, 2, 3, 5, 4]);
  await stock.service.query('1', '%bolt%', 'A%');
  await names.service.query(2, '%a%');
  const sent = [store, out, update, tables, stock, names].flatMap((one) => one.sent);
  // Fields left empty keep their place: the missing user code and remark show as two separators in
  // a row. Deleting fills in reason 222 and quantity 0 by itself.
  expect(sent.map(({ message }) => message)).toEqual([
    '706^1^3^12^^2^5',
    '706^1^3^12^u1^222^0',
    '707^1^3^12^^1^2',
    '708^3^13^bolt^^0',
    '702^1^2^3^5^4',
    '709^1^%bolt%^A%^!',
    '710^2^%a%^',
  ]);
  expect(sent.every(({ peer }) => peer.way === 'cloud' && peer.series === '')).toBe(true);
});

test.each([
  ['S70601', '01'],
  ['error', 'error'],
  ['Serr:full', 'err:full'],
])('stock answered by "%s" has not moved', async (reply, failure) => {
  const { service } = serviceWith(StockStoreService, reply);
  // The first reply is refused by its code 01, the others are thrown as errors before a code is
  // looked for. A call that resolved would give undefined and fail here.
  expect(await service.delete(PARTS).catch(failureText)).toBe(failure);
});

test('keys come in any case, and texts keep theirs', async () => {
  const reply = 'S702{"Data":[{"CODE":3,"DATA":[{"P_VALUE":"M8","P_Desc":"Bolt"}]}]}';
  const { goods } = goodsTables(await serviceWith(ParameterQueryService, reply).service.query([3]));
  expect(goods).toEqual([{ p_value: 'M8', p_desc: 'Bolt' }]);
  expect(entryOf(goods, 'm8')).toBe(goods[0]);
});

test('a field that would become two is not sent', async () => {
  // The reply would be a good one, so the failure can only come from the check made before
  // sending.
  const { service, sent } = serviceWith(NameSearchService, 'S710{"code":"00","data":[]}');
  expect(await service.query(2, '%a^b%').catch(failureText)).toBe('内容不能包含 ^');
  expect(sent).toEqual([]);
});

test('tables are told by their codes, and new goods follow the highest number', () => {
  const goods = [3, 10, 'x'].map((p_value) => ({ p_value, p_desc: '' }));
  const tables = goodsTables([
    { code: '3', data: goods },
    { code: 9, data: [] },
  ]);
  expect(tables).toMatchObject({ goods, stores: [] });
  // Codes count as numbers, so 10 beats 3, and "x" is passed over. An empty table gives 0, which
  // makes 1 the first new code.
  expect([highestCode(goods), highestCode([])]).toEqual([10, 0]);
});

// Only an empty code in table 3 is filled in: 7 is the highest number there, so 8 follows. Table 1
// leaves it empty.
test.each([
  ['3', '', '8'],
  ['3', '5', '5'],
  ['1', '', ''],
])('in table %s the code "%s" is sent as "%s"', (type, code, sent) => {
  const entries = [2, '7', 'x'].map((p_value) => ({ p_value, p_desc: '' }));
  expect(codeToSend(type, code, entries)).toBe(sent);
});

test('goods are sorted by code, racks by name, and stores not at all', () => {
  // Sorted as texts, 9 would come after 10 and 11, so the first expectation shows that codes are
  // compared as numbers.
  const entries = [
    { p_value: 10, p_desc: 'a' },
    { p_value: 9, p_desc: 'c' },
    { p_value: 11, p_desc: 'b' },
  ];
  const codes = (type: string) => sortedTable(type, entries).map(({ p_value }) => p_value);
  expect([codes('3'), codes('2'), codes('1')]).toEqual([
    [9, 10, 11],
    [10, 11, 9],
    [10, 9, 11],
  ]);
});

test.each([
  ['a/x', 'b/x', 'a/y', 'b/y', false],
  ['a/x', 'b/x', 'c/x', 'b/x', true],
  // It was typed without a look at what is there.
  [undefined, 'b/', 'c/x', 'b/', true],
])(
  '%s, edited to %s and by others to %s, becomes %s',
  (before, mine, theirs, merged, isDisputed) => {
    const entry = (text: string) => {
      const [p_desc = '', p_remark = ''] = text.split('/');
      return { p_value: 3, p_desc, p_remark };
    };
    const known = before === undefined ? undefined : entry(before);
    expect(mergedEntry(known, entry(mine), entry(theirs), 'mine')).toEqual({
      entry: entry(merged),
      isDisputed,
    });
  },
);

test('a new name for goods that somebody else has added leaves their remark', () => {
  const theirs = { p_value: 3, p_desc: 'bolt', p_remark: '8 mm' };
  // No remark is given here, unlike the empty one in the cases above, which replaces theirs.
  const renamed = mergedEntry(undefined, { p_value: 3, p_desc: 'nut' }, theirs, 'mine');
  expect(renamed.entry).toEqual({ ...theirs, p_desc: 'nut' });
});
