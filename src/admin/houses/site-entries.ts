import { parseNumber } from '@core/numbers';

/** The first fields of a site in the user's record, in their order. Later ones are none of the editor's. */
const FIELDS = ['series', 'address', 'user', 'password', 'name', 'type', 'fertilizer'] as const;

/** A site as it is edited. */
export type SiteEntry = Readonly<Record<(typeof FIELDS)[number], string>>;
/** A site as it is stored, with what the editor does not know. */
export type StoredSite = readonly string[];

export const SITE_TYPES = [
  { value: '0', text: '温室(标准)' },
  { value: '1', text: 'IOT/水肥(标准)' },
  { value: '2', text: '气象站' },
  { value: '3', text: '温室(自定义)' },
  { value: '4', text: 'IOT/水肥(自定义)' },
] as const;

export const WEATHER_STATION = '2';

export function typeText(type: string): string {
  return SITE_TYPES.find(({ value }) => value === type)?.text ?? type;
}

export function entryOf(site: StoredSite): SiteEntry {
  const entry = Object.fromEntries(FIELDS.map((key, i) => [key, site[i] ?? ''])) as SiteEntry;
  return { ...entry, type: site[5] ?? '0' };
}

function storedSite(entry: SiteEntry, site: StoredSite = []): StoredSite {
  return [...FIELDS.map((key) => entry[key]), ...site.slice(FIELDS.length)];
}

/** With all fields that the editor knows, however short they were. */
export function wholeSites(sites: readonly StoredSite[]): StoredSite[] {
  return sites.map((site) => storedSite(entryOf(site), site));
}

/** Why an entry cannot be saved. */
export function entryFault(entry: SiteEntry): string | undefined {
  if (parseNumber(entry.series) === undefined) return '请输入温室设备序列号';
  if (!entry.name) return '请给温室设备命名';
  if (!entry.address) return '请输入设备本地地址';
  if (!entry.user) return '请输入温室用户';
  if (!entry.password) return '请输入温室密码';
  if (!entry.type) return '请选择控制类型';
  return Object.values(entry).some((text) => /[#|]/.test(text)) ? '不能包含 # |' : undefined;
}

/** Puts the entry where its series is listed, or at the end; `place` is where it went. */
export function applyDeviceChangeToCache(
  sites: readonly StoredSite[],
  entry: SiteEntry,
  selected?: number,
): { sites: StoredSite[]; place: number } {
  const isSame = (site?: StoredSite) =>
    site !== undefined && (site[0] === entry.series || Number(site[0]) === Number(entry.series));
  const listed =
    selected !== undefined && isSame(sites[selected]) ? selected : sites.findIndex(isSame);
  const place = listed < 0 ? sites.length : listed;
  const changed = [...sites];
  changed[place] = storedSite(entry, sites[place]);
  return { sites: changed, place };
}

/** Undefined at the end of the list. */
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
