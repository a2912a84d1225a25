// @vitest-environment jsdom
import { describe, expect, it } from 'vitest';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { HistoryRecord, readZoneSummaries } from '@core/services/zone-queries';
import { readDay, recordLabel } from './history';
import { houseViewData } from './house-data';
import { extremes, parseOperateMapData, waterfall } from './operation-data';
import { DEFAULT_SENSORS, readSensorFile, sensorRows } from './sensor-list';
import { firstStream, listLines, playerAddress, readDashboardSites, zoneEntry } from './sites';

/**
 * A site record whose first field is the series, the fifth the name and the sixth the type; the
 * tests below expect `10000001`, `一号温室` and the behaviour of type `0` from it.
 */
const GREENHOUSE = '10000001|192.168.68.200|admin|123456|一号温室|0|20000001|';

describe('site list', () => {
  // The piece before the first `#` yields no site, and neither does `1|2|3`, which begins with a
  // number but has only three fields. The last record begins with `A`, so it comes back whole as
  // the figures, with its own bars and slashes untouched.
  it('takes a last record that begins with no number for the business figures', () => {
    const figures = 'A/40/10|广告/30|投入,1月/2|more';
    const { sites, operate_string } = readDashboardSites(`abc#${GREENHOUSE}#1|2|3#${figures}`);
    expect(sites.map((site) => site.name)).toEqual(['一号温室']);
    expect(operate_string).toBe(figures);
    // Here the last record begins with a number, so it stays a site and the figures are empty.
    expect(readDashboardSites(`abc#${GREENHOUSE}`).operate_string).toBe('');
    expect(readDashboardSites('abc').sites).toEqual([]);
  });

  // The raw values 235 and 618 are tenths and read 23.5 and 61.8, while 450 and 12000 pass as they
  // are. In the reply co2 stands before light, in the wording after it.
  it('words a zone, and turns red when its controller has fallen silent', () => {
    const uis = textsOf(common);
    const [zone] = readZoneSummaries('3#1#1|235#618#450#12000^');
    const [site] = readDashboardSites(`abc#${GREENHOUSE}`).sites;
    const answered = { ...site!, item: [zoneEntry(zone!, uis)] };
    expect(listLines(answered, uis)).toEqual([
      {
        L1: '一号温室-3区[手动][在线]',
        L2: '温度:23.5℃ 湿度:61.8%',
        L3: '光照:12000lux co2:450ppm',
        warning: false,
        target: { series: '10000001', serial: '3' },
      },
    ]);
    // The same answer with only `isOld` changed raises the warning, so age alone is enough.
    expect(listLines({ ...answered, isOld: true }, uis)[0]?.warning).toBe(true);
    // Nobody asks a weather station, so its lack of data is no alarm.
    expect(listLines(site!, uis)[0]?.warning).toBe(true);
    expect(listLines({ ...site!, type: '2' }, uis)[0]?.warning).toBe(false);
  });

  // Streams are parted by commas and their fields by `$`; the address is the second field of the
  // first stream. Only `&` and the space are encoded: a bare `&` would end the `url` parameter at
  // `k=1`, while `?`, `=` and `/` can stand inside it.
  it('hands the player the first stream, encoding only what would cut it', () => {
    const stream = firstStream(
      '现场$http://a.b/live.m3u8?k=1&t=x y$$$$$$,后门$http://c.d/2.m3u8$$',
    );
    expect(playerAddress('player.html', stream)).toBe(
      'player.html?url=http://a.b/live.m3u8?k=1%26t=x%20y',
    );
    expect(firstStream('')).toBe('');
  });
});

describe('house drawing', () => {
  // Builds a reply with eight net openings, of which the second is 50 and the fifth 80, and two
  // relay strings at its end. The tests vary the relays alone.
  const detail = (first: string, second: string) =>
    `00^0#1^235|1|235^182#555^0#50#0#0#80#0#0#0^${first}#${second}`;
  // Names only the nets that move, counted from 1, so an unexpected movement of another net fails
  // the comparison too.
  const moving = (first: string, second: string) =>
    houseViewData(detail(first, second), []).nets.flatMap(({ forward, backward }, i) => [
      ...(forward ? [`net${i + 1} forward`] : []),
      ...(backward ? [`net${i + 1} backward`] : []),
    ]);
  // Sixteen relays with a single one on, its place counted from zero: `on(9)` is nine zeros, a one
  // and six zeros.
  const on = (place: number) => '0'.repeat(place) + '1' + '0'.repeat(15 - place);
  const off = '0'.repeat(16);

  // The second string goes on where the first ends: its place 0 drives net 4 backward and its
  // place 6 net 7 forward. Place 5 between them belongs to no net, so the places can't be worked
  // out by pairing alone.
  it('moves each net by its own pair of relays', () => {
    expect(moving(on(9), off)).toEqual(['net1 forward']);
    expect(moving(off, on(0))).toEqual(['net4 backward']);
    expect(moving(off, on(5))).toEqual([]);
    expect(moving(off, on(6))).toEqual(['net7 forward']);
  });

  // Place 0 of the first string is the first fan, and its name comes from the list passed in. A
  // reply without its later sections throws instead of giving a drawing with everything at rest.
  it('reads openings and fans, and nothing from a cut reply', () => {
    const data = houseViewData(detail(on(0), off), ['排风扇']);
    expect(data.fan1).toEqual({ name: '排风扇', onoff: true });
    expect(data.nets.map((net) => net.value)).toEqual([0, 50, 0, 0, 80, 0, 0, 0]);
    expect(() => houseViewData('00^0#1^235|1|235', [])).toThrow();
  });
});

describe('sensor list', () => {
  // Four quantities parted by `#`, each with two readings parted by a bar.
  const table = 'S00^0^235|241#618|620#450|450#12000|11000';

  // `num` picks the quantity and `seq` the reading: 0 and 1 give 241, shown as 24.1 for its one
  // decimal. Without `seq` the first reading counts, and without `decimal` it stays whole. Number
  // 9 lies beyond the table, so that sensor keeps its label with an empty value.
  it('shows the sensors that the controller names, two to a row', () => {
    const sensors = readSensorFile(
      '<house><sensors><sensor num="0" seq="1" cn="北温" en="North" decimal="1" unit="℃"/>' +
        '<sensor num="2" cn="CO2" en=""/><sensor num="9" cn="光" en="Light"/></sensors></house>',
    );
    expect(sensorRows(sensors!, table)).toEqual([
      [
        { label: '北温North', value: '24.1℃' },
        { label: 'CO2', value: '450' },
      ],
      [{ label: '光Light', value: '' }],
    ]);
  });

  // Undefined tells the caller to take the default sensors, the first of which shows reading 235
  // as 23.5℃.
  it('knows a file that is none', () => {
    expect(readSensorFile('error')).toBeUndefined();
    expect(sensorRows(DEFAULT_SENSORS, table)[0]?.[0]?.value).toBe('23.5℃');
  });
});

describe('history', () => {
  const record = (temperature: number) =>
    ({ hour: '14', minu: '30', temperature }) as HistoryRecord;

  // Thirty records fill a page, so a second is asked from 30; its four records end the reading. Of
  // these 0 and 0.9 count as gaps, while -0.5 and 1 are kept, which pins both edges of the rule.
  it('reads on after a full page and leaves out the gaps', async () => {
    const pages = [Array.from({ length: 30 }, () => record(20)), [0, 0.9, -0.5, 1].map(record)];
    const asked: number[] = [];
    const day = await readDay(async (first) => {
      asked.push(first);
      return pages[first / 30]!;
    });
    expect(asked).toEqual([0, 30]);
    expect(day.slice(30).map(({ temperature }) => temperature)).toEqual([-0.5, 1]);
    expect(recordLabel('20241006', day[0]!)).toBe('10-06 14:30');
  });
});

describe('business figures', () => {
  // Income is 40 + 60 = 100 and profit 100 - 40 = 60, a margin of 60 percent. The cost of 40 is
  // both the channels' 10 + 30 and the spending's 30 + 10. Channel B bears 30 of 40, hence 75.0%.
  it('sums channels, and finds those with most and least spending', () => {
    const data = parseOperateMapData(
      'A/40/10,B/60/30|广告/30,人工/10|营销投入量/销售量,1月/2/2.6,2月/4.9/5.9',
    )!;
    expect(data).toMatchObject({ total_income: 100, total_cost: 40, total_profit: 60 });
    expect(data.profit_margin).toBe(60);
    expect(data.income_channel.map((c) => [c.percent, c.cost_percent])).toEqual([
      ['40.0%', '25.0%'],
      ['60.0%', '75.0%'],
    ]);
    // The text lists both figures month by month; the result turns this round into one row for
    // each name.
    expect(data.compare).toEqual({
      names: ['营销投入量', '销售量'],
      moth: ['1月', '2月'],
      data: [
        [2, 4.9],
        [2.6, 5.9],
      ],
    });
    expect(extremes(data.income_channel, 'cost')).toEqual({ most: 'B(75.0%)', least: 'A(25.0%)' });
    // Each bar stands on what the later ones leave: A covers 40 from 60 up to 100, and B covers 60
    // from zero.
    expect(waterfall(data.income_channel, 'value', 100)).toEqual({
      names: ['总量', 'A', 'B'],
      start_data: [0, 60, 0],
      end_data: [100, 40, 60],
    });
  });

  // With no income at all the shares and the margin come out as zero instead of the NaN that 0 / 0
  // would give. A text with fewer than three sections gives undefined.
  it('counts what is no number as nothing', () => {
    const data = parseOperateMapData('A/x/,B/0/0|广告/|n')!;
    expect(data.income_channel.map((channel) => channel.percent)).toEqual(['0.0%', '0.0%']);
    expect(data.profit_margin).toBe(0);
    expect(parseOperateMapData('A/1/1|广告/1')).toBeUndefined();
  });
});
