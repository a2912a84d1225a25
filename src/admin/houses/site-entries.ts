import { ItemKind, Versions, mergeItems, Winner } from '@core/codec/merge';
import { textsOf } from '@core/i18n/language';
import { parseNumber } from '@core/numbers';
import { manageHouses, siteTypes } from './manage-houses.texts';

/** The first fields of a site in the user's record, in their order. The editor leaves later ones as they are. */
const FIELDS = ['series', 'address', 'user', 'password', 'name', 'type', 'fertilizer'] as const;

/** A site as it is edited. */
export type SiteEntry = Readonly<Record<(typeof FIELDS)[number], string>>;
/** A site as it is stored, with the fields that the editor does not know. */
export type StoredSite = readonly string[];

export const WEATHER_STATION = '2';

export function typeText(type: string): string {
  const texts: Readonly<Record<string, string>> = textsOf(siteTypes);
  return texts[type] ?? type;
}

export function entryOf(site: StoredSite): SiteEntry {
  const entry = Object.fromEntries(FIELDS.map((key, i) => [key, site[i] ?? ''])) as SiteEntry;
  return { ...entry, type: site[5] ?? '0' };
}

function storedSite(entry: SiteEntry, site: StoredSite = []): StoredSite {
  return [...FIELDS.map((key) => entry[key]), ...site.slice(FIELDS.length)];
}

/** Fills up the sites with all fields that the editor knows, however short the stored ones are. */
export function wholeSites(sites: readonly StoredSite[]): StoredSite[] {
  return sites.map((site) => storedSite(entryOf(site), site));
}

const seriesOf = ([series = '']: StoredSite) => series;

/** How sites are compared: fields that were left out count as their defaults. */
const SITES: ItemKind<StoredSite> = {
  nameOf: seriesOf,
  isSame: (one, other, except) => {
    const [these, those] = wholeSites([one, other]).map((site) => site.slice(except ? 1 : 0));
    return JSON.stringify(these) === JSON.stringify(those);
  },
};

/** Puts what was edited here into the list that the cloud has now, site by site. */
export function mergedSites(
  versions: Versions<readonly StoredSite[]>,
  winner: Winner,
): { sites: readonly StoredSite[]; disputed: readonly string[] } {
  const { before, mine } = versions;
  const { items, disputed } = mergeItems(versions, SITES, winner);
  const placeIn = (list: readonly StoredSite[], site: StoredSite) =>
    list.findIndex((one) => seriesOf(one) === seriesOf(site));
  const places = before.map((site) => placeIn(mine, site)).filter((place) => place >= 0);
  const isMoved = places.some((place, i) => i > 0 && place < places[i - 1]!);
  if (!isMoved) return { sites: items, disputed };
  const order = (site: StoredSite) => {
    const place = placeIn(mine, site);
    return place < 0 ? mine.length : place;
  };
  return { sites: [...items].sort((one, other) => order(one) - order(other)), disputed };
}

/** Why an entry cannot be saved. */
export function entryFault(entry: SiteEntry): string | undefined {
  const uis = textsOf(manageHouses);
  if (parseNumber(entry.series) === undefined) return uis.noSeries;
  if (!entry.name) return uis.noName;
  if (!entry.address) return uis.noAddress;
  if (!entry.user) return uis.noUser;
  if (!entry.password) return uis.noPassword;
  if (!entry.type) return uis.noType;
  return Object.values(entry).some((text) => /[#|]/.test(text)) ? uis.separators : undefined;
}

/** Returns the place of a series in the list. Of several sites with one series the selected one counts. */
export function placeOfSeries(
  sites: readonly StoredSite[],
  series: string,
  selected?: number,
): number | undefined {
  const isSame = (site?: StoredSite) =>
    site !== undefined && (site[0] === series || Number(site[0]) === Number(series));
  if (selected !== undefined && isSame(sites[selected])) return selected;
  const place = series === '' ? -1 : sites.findIndex(isSame);
  return place < 0 ? undefined : place;
}

/** Puts the entry where its series is listed, or at the end; `place` is where it went. */
export function applyDeviceChangeToCache(
  sites: readonly StoredSite[],
  entry: SiteEntry,
  selected?: number,
): { sites: StoredSite[]; place: number } {
  const place = placeOfSeries(sites, entry.series, selected) ?? sites.length;
  const changed = [...sites];
  changed[place] = storedSite(entry, sites[place]);
  return { sites: changed, place };
}

/** Returns the list with two sites exchanged, or undefined if one of the places is beyond the list's ends. */
export function moved(
  sites: readonly StoredSite[],
  from: number,
  to: number,
): StoredSite[] | undefined {
  const [site, neighbour] = [sites[from], sites[to]];
  if (!site || !neighbour) return undefined;
  const changed = [...sites];
  changed[from] = neighbour;
  changed[to] = site;
  return changed;
}
