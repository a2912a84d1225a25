/*
 * Runs reply texts through readBatch and zoneCard, then checks how inOrder and putCards arrange
 * the resulting cards. The sites differ by series and index, and the index decides their order.
 */
import { expect, it } from 'vitest';
import {
  errorCard,
  errorKey,
  inOrder,
  machineCard,
  putCards,
  readBatch,
  zoneCard,
} from './site-cards';

const site = { series: '10000001', name: '一号温室', type: '0', index: 0 };
const words = {
  online: '在线',
  offline: '离线',
  auto: '自动',
  muanal: '手动',
  half_auto: '半自动',
};
/**
 * Wraps one zone's text as a batch reply, since readBatch drops all that stands before the first
 * "#". Of several zones only the first would be used.
 */
const cardOf = (item: string, place = site) => {
  const [zone] = readBatch(`S320#${item}|`);
  if (!zone) throw new Error('no zone');
  return zoneCard(place, zone, [], words);
};

it('reads every zone of the batch behind its first part', () => {
  const zones = readBatch('S320#10000001,1,0,1,0,235|10000001,2,1|#10000002,1,0|#');
  expect(zones.map(({ series, zone, online }) => [series, zone, online])).toEqual([
    ['10000001', '1', true],
    ['10000001', '2', false],
    ['10000002', '1', true],
  ]);
});

it('shows readings in their units and faults as faults', () => {
  // After series and zone come the offline flag, a field that is skipped, and the mode: "2" gives
  // 半自动. Temperature and humidity arrive in tenths, so -15 becomes -1.5; light and CO2 are taken
  // as they are.
  expect(cardOf('10000001,1,0,1,2,-15,230,12000,450,0,50')).toMatchObject({
    key: '10000001_1',
    name: '一号温室-1区',
    com_status: '在线',
    isauto: '半自动',
    temperature: '-1.5',
    humi: '23',
    light: '12000',
    co2: '450',
  });
  expect(cardOf('10000001,1,1,0,1,65535,65535,65535,65535')).toMatchObject({
    com_status: '离线',
    isauto: '手动',
    temperature: '故障',
    humi: '故障',
    light: '故障',
    co2: '0',
  });
});

it('keeps sites in the order of the list and their zones in rising order', () => {
  const second = { ...site, series: '10000002', index: 1 };
  // Compared as plain text, "10" would come before "2"; the numeric collator puts it last.
  const zones = ['10', '2', '1'].map((zone) => cardOf(`10000002,${zone},0`, second));
  const machine = machineCard({ ...site, series: '20000001', type: '1', index: 2 }, '0', '在线');
  const cards = inOrder([machine, ...zones, cardOf('10000001,1,0')]);
  expect(cards.map((card) => card.key)).toEqual([
    '10000001_1',
    '10000002_1',
    '10000002_2',
    '10000002_10',
    '20000001',
  ]);
});

it('moves no card for zones that answer late', () => {
  const machine = machineCard({ ...site, series: '20000001', type: '1', index: 1 }, '0', '在线');
  const zones = ['2', '1'].map((zone) => cardOf(`10000001,${zone},0`));
  // The removed error card gives its place to zone 1, the first new card of that site once sorted.
  // Zone 2 goes behind the machine, which so keeps its position.
  const cards = putCards([errorCard(site), machine], zones, [errorKey(site.series)]);
  expect(cards.map((card) => card.key)).toEqual(['10000001_1', '20000001', '10000001_2']);
});

it('leaves a card alone that says the same as before', () => {
  const before = putCards([], [cardOf('10000001,1,0,1,0,235'), cardOf('10000001,2,0,1,0,235')]);
  const after = putCards(before, [cardOf('10000001,1,0,1,0,235'), cardOf('10000001,2,0,1,0,240')]);
  // This compares identity, not content: putCards must hand back the old object when the new card
  // has equal JSON.
  expect(after[0]).toBe(before[0]);
  expect(after[1]?.temperature).toBe('24');
});
