import { ZoneSummary } from '@core/services/zone-queries';
import { SiteRecord, isGreenhouse } from '@core/session/site-list';

/** What a site last told of itself: a greenhouse its zones, a machine only that it is there. */
export type SiteAnswer = readonly ZoneSummary[] | 'present';

/** One greenhouse zone, one machine, or a site that gives no data. */
export type Tile =
  | { kind: 'zone'; key: string; title: string; site: SiteRecord; zone: ZoneSummary }
  | { kind: 'machine'; key: string; title: string; site: SiteRecord }
  | { kind: 'silent'; key: string; title: string };

export const TILE_FILTERS = [
  { filter: 'all', label: '全部' },
  { filter: 'on', label: '在线' },
  { filter: 'off', label: '离线' },
] as const;

export type TileFilter = (typeof TILE_FILTERS)[number]['filter'];

export function tilesOf(
  sites: readonly SiteRecord[],
  answers: ReadonlyMap<SiteRecord, SiteAnswer>,
): Tile[] {
  return sites.flatMap((site, index): Tile[] => {
    const { name, type } = site;
    const answer = answers.get(site);
    if (answer === 'present') return [{ kind: 'machine', key: `${index}`, title: name, site }];
    if (!isGreenhouse(type) || !answer?.length) {
      return [{ kind: 'silent', key: `${index}`, title: name }];
    }
    return answer.map((zone, place) => ({
      kind: 'zone',
      key: `${index}-${place}`,
      title: `${name}-${zone.zone}`,
      site,
      zone,
    }));
  });
}

/** By whether the site gives data: a zone that its controller calls offline still has some. */
export function filterTiles(tiles: readonly Tile[], filter: TileFilter): readonly Tile[] {
  if (filter === 'all') return tiles;
  return tiles.filter((tile) => (tile.kind === 'silent') === (filter === 'off'));
}

/** The site list text without the account's password and those of the devices. */
export function withoutPasswords(siteList: string): string {
  const [, ...items] = siteList.split('#');
  const cleared = items.map((item) => {
    const fields = item.split('|');
    if (fields.length >= 4) fields[3] = '';
    return fields.join('|');
  });
  return ['', ...cleared].join('#');
}
