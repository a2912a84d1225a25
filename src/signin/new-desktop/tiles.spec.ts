/*
 * Checks how site answers become tiles, how the tiles are filtered, and that clearing passwords
 * leaves the rest of the list text as it was. Both tests start from one site list text.
 */
import { expect, it } from 'vitest';
import { readZoneSummaries } from '@core/services/zone-queries';
import { SiteRecord, readSiteList } from '@core/session/site-list';
import { SiteAnswer, filterTiles, tilesOf, withoutPasswords } from './tiles';

/**
 * The last item has only three fields. Clearing empties the fourth field of items with at least
 * four, so this one must come through whole.
 */
const SITE_LIST =
  'abc123#10000001|192.168.68.200|admin|123456|一号温室|0|20000001' +
  '#20000001|192.168.68.201|admin|123456|水肥机|1|#30000001||admin|123456|气象站|2|' +
  '#10000002||admin|123456|二号温室|0|#A/40/10,B/60/30|广告/30|1月/2/2.6';

it('shows a tile for each zone and machine that answered, and one for each silent site', () => {
  const sites = readSiteList(SITE_LIST);
  const [house, machine, , other] = sites;
  const zones = readZoneSummaries('1#1#0|235#618#450#12000^2#0#1|230#600#450#0^');
  const tiles = tilesOf(
    sites,
    new Map<SiteRecord, SiteAnswer>([
      [house!, zones],
      [machine!, 'present'],
      [other!, []],
    ]),
  );
  const titles = (filter: 'all' | 'on' | 'off') => filterTiles(tiles, filter).map((t) => t.title);
  expect(titles('all')).toEqual(['一号温室-1', '一号温室-2', '水肥机', '气象站', '二号温室']);
  // The second zone is offline, but its site gives data.
  expect(titles('on')).toEqual(['一号温室-1', '一号温室-2', '水肥机']);
  // The weather station has no answer in the map and the second greenhouse an empty one; both end
  // as silent tiles.
  expect(titles('off')).toEqual(['气象站', '二号温室']);
});

it('leaves out every password and nothing else', () => {
  expect(withoutPasswords(SITE_LIST)).toBe(
    SITE_LIST.replace('abc123', '').replaceAll('123456', ''),
  );
});
