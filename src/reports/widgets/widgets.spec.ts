/*
 * Checks how stored settings and live readings become chart options, how a zone's text turns into
 * keyed values, and which messages an embedded chart may send. The option tests call the builders
 * directly with plain objects; the last test goes through a service whose outgoing messages are
 * recorded in `sent`.
 */
import { expect, test } from 'vitest';
import { ZONE, serviceWith } from '@core/testing/service';
import { EmbeddedMessageService } from '../embedded-message';
import { columnOption, gaugeOption, lineOption, pieOption } from './widget-options';
import { readSettings } from './widget-settings';
import { zoneValues } from './zone-values';

test('a curve is drawn in the scale of the chart, its gaps stay gaps', () => {
  const curve = { labels: ['a', 'b', 'c', 'd'], values: [0, 125, '80', ''] };
  // `Axistype: true` puts the labels on the x axis, without it they go on the y axis. 125 / 10
  // gives 12.5, while 0 and '' pass through undivided.
  expect(lineOption({ Axistype: true, divisor: '10' }, curve)).toMatchObject({
    xAxis: { type: 'category', data: curve.labels },
    series: [{ data: [0, 12.5, 8, ''], symbol: 'emptyCircle', symbolSize: 5 }],
  });
  // A divisor of 0 counts as 1, so 125 stays 125; '80' still becomes a number.
  expect(columnOption({ divisor: 0, grid: { top: 5 } }, curve)).toMatchObject({
    grid: { top: '5%' },
    yAxis: { type: 'category' },
    series: [{ data: [0, 125, 80, ''] }],
  });
  expect(lineOption({}, { labels: [], values: [] })).toMatchObject({
    yAxis: { data: ['数据为空'] },
    series: [{ data: [] }],
  });
});

test('slices get their values by place, the others keep theirs', () => {
  const data = [{ name: 'a', value: 1 }, { name: 'b' }, { name: 'c', value: 3, selected: true }];
  // Place 0 gets 40 / 2 = 20. Place 2 has no reading and keeps its 3 undivided, along with
  // `selected`.
  expect(pieOption({ data, divisor: 2 }, { 0: '40', 1: 0 })).toMatchObject({
    series: [{ data: [{ name: 'a', value: 20 }, { name: 'b', value: 0 }, data[2]] }],
  });
  // Three slices end at place 2, so a reading for place 3 is an error and is not dropped silently.
  expect(() => pieOption({ data }, { 3: 1 })).toThrow();
});

test('a gauge shows what it was given until it knows better, and never a made-up reading', () => {
  const settings = { data: [{ name: '温度', value: 20 }], center: [50, 60], divisor: 10 };
  const shown = (value?: string) => gaugeOption(settings, value)['series'];
  // The value from the settings stands undivided; only a reading goes through the divisor, 253 /
  // 10 = 25.3.
  expect(shown()).toMatchObject([{ center: ['50%', '60%'], data: [{ value: 20 }] }]);
  expect(shown('253')).toMatchObject([{ data: [{ name: '温度', value: 25.3 }] }]);
  for (const missing of ['--', '']) {
    expect(shown(missing)).toMatchObject([
      { detail: { formatter: '-' }, pointer: { show: false } },
    ]);
  }
});

test('settings leave defaults alone, and their links lead to web pages only', () => {
  const title = { text: 'a', link: 'javascript:alert(1)', sublink: 'https://farm.example' };
  const option = lineOption({ title }, { labels: ['a'], values: [1] })!;
  expect(option['title']).toEqual({ text: 'a', sublink: 'https://farm.example' });
  expect(option['series']).not.toHaveProperty('0.smooth');
  // The first two texts fail to parse; the other two parse, but to a list and to null.
  expect(['', '{', '[]', 'null'].map(readSettings)).toEqual(Array(4).fill(undefined));
});

test('the values of a zone are found under the keys of embedding pages', () => {
  const groups = Array.from({ length: 9 }, (_, group) =>
    Array.from({ length: 20 }, (_, item) => `g${group}.${item}`).join('|'),
  ).join('#');
  // Nine groups of 20 are more than the table takes, so the cuts show as well.
  const values = zoneValues(`00^0#1^${groups}^v0#v1^${[...Array(11).keys()].join('#')}^`)!;
  const at = (keys: string) => keys.split(' ').map((key) => values.get(key));
  expect(at('1.0 1.1 1.10 1.19 2.0')).toEqual(['v0', 'v1', '0', '9', '10']);
  // A group takes 17 keys from 1.31 on, and its second member is skipped: g0.17 is at 31 + 16 =
  // 47, g1.0 at 48.
  expect(at('1.31 1.32 1.47 1.48 1.66')).toEqual(['g0.0', 'g0.2', 'g0.17', 'g1.0', 'g2.2']);
  // The eighth group starts at 31 + 7 × 17 = 150 and ends at 166; the ninth gets no key.
  expect(at('1.100 1.150 1.166 1.167')).toEqual(['g4.2', 'g7.0', 'g7.17', undefined]);
  expect(zoneValues('00^0#1^1|1^v')).toBeUndefined();
});

test('an address asks devices of both kinds, and commands none', async () => {
  const { sent, service } = serviceWith(EmbeddedMessageService, 'Sx');
  const ask = (series: string, msg: string) =>
    service.query({ series, msg, ip: '' }, (reply) => reply);
  await ask('10000001 ', ' 315{} ');
  await ask('20000001', '315{}');
  // A space before the series yields undefined, and `sent` shows that nothing went out; one after
  // it does no harm.
  expect(await ask(' 10000001', '315{}')).toBeUndefined();
  await expect(ask('20000001', ' 462|admin|{{0.2}}_1,')).rejects.toBe('图表只能查询数据');
  expect(sent.map(({ channel, peer, message }) => [channel, peer.series, message])).toEqual([
    ['greenhouse', ZONE.series, '315{}'],
    ['fertilizer', '20000001', '315{}'],
  ]);
});
