/*
 * Checks that groups survive being written and read, that their ids stay unique and stable, and
 * which valves are offered. All tests share GARDEN, which stays as it is because `save` works on
 * an edited result.
 */
import { expect, test } from 'vitest';
import { readPropertyFile } from '@core/codec/property-file';
import {
  EMPTY_GROUP,
  GroupEdit,
  offeredValves,
  placeOfName,
  readGroup,
  readGroups,
  withGroupIds,
  writeGroup,
} from './garden-groups';

/**
 * The size is 2, so group 3 lies behind the end and does not count as a group.
 */
const GARDEN = readPropertyFile(
  [
    'group.size=2^group.1.id=1^group.1.name=东区^group.1.temp=1.31^group.1.mother_group=2',
    'group.1.switch.size=2^group.1.switch.1.board=1^group.1.switch.1.index=3',
    'group.1.switch.2.board=1^group.1.switch.2.index=4^group.1.iot.seq=1',
    'group.2.id=7^group.2.name=西区^group.3.name=left over^group.3.iot.seq=9',
  ].join('^'),
);

/**
 * Writes to the place of the group's name, then gives out missing ids. Strategies are taken to
 * name the ids 4 and 8.
 */
const save = (edit: GroupEdit) =>
  withGroupIds(
    GARDEN.edit((draft) => writeGroup(draft, placeOfName(draft, edit.group_name), edit)),
    ['4', '8'],
  );

test('a group is read as it was written', () => {
  const edit: GroupEdit = {
    group_name: '北区',
    iot: { ...EMPTY_GROUP.iot, humi: '1.37' },
    motherItem: '3',
    allIncludeValves: ['2_5', '1_3'],
  };
  expect(readGroup(save(edit), 3)).toEqual(edit);
});

test('a new group takes an id that neither a group nor a strategy knows, and nothing of what stood behind the end', () => {
  const garden = save({ ...EMPTY_GROUP, group_name: '北区' });
  // The highest of 1, 7, 4 and 8 is 8, so the new group gets 9, although no group has the id 8.
  expect(readGroups(garden).map(({ id }) => id)).toEqual(['1', '7', '9']);
  expect(garden.get('group.3.iot.seq')).toBeUndefined();
});

test('a changed group keeps its id and what no control shows', () => {
  const changed = { ...readGroup(GARDEN, 1), allIncludeValves: ['1_4'] };
  const group = save(changed).block('group.1.');
  // The valves are numbered anew from 1, so 1_4 moves up to the first place and the size drops to
  // 1.
  expect(group.get('switch.1.index')).toBe('4');
  expect(['id', 'iot.seq', 'mother_group', 'switch.size'].map((key) => group.get(key))).toEqual([
    '1',
    '1',
    '2',
    '1',
  ]);
  expect(save(readGroup(GARDEN, 2)).get('group.2.id')).toBe('7');
});

test('valves of other groups are not offered, shared and freed ones are', () => {
  const valves = [
    { key: '1_3', name: '*总阀' },
    { key: '1_4', name: '东1' },
    { key: '2_5', name: '西1' },
  ];
  const offered = (edit: GroupEdit, freed: string[] = []) =>
    offeredValves(valves, freed, GARDEN, edit).map(({ name }) => name);
  expect(offered(EMPTY_GROUP)).toEqual(['*总阀', '西1']);
  expect(offered(EMPTY_GROUP, ['1_4'])).toHaveLength(3);
  // Its own valves are left out, even the shared 1_3.
  expect(offered(readGroup(GARDEN, 1))).toEqual(['西1']);
});
