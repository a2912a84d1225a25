/** One site of the signed-in user, with what it takes to reach its device. */
export interface SiteRecord {
  series: string;
  address: string;
  user: string;
  password: string;
  name: string;
  type: string;
  /** For a greenhouse: the series of its fertigation machine. */
  fertilizer: string;
  video: string;
}

/** Reads the site list text. Its first item is the account password; items of fewer than four fields are no sites. */
export function readSiteList(text: string): SiteRecord[] {
  return text
    .split('#')
    .slice(1)
    .map((item) => item.split('|'))
    .filter((fields) => fields.length >= 4)
    .map((fields) => {
      const field = (index: number) => fields[index] ?? '';
      return {
        series: field(0),
        address: field(1),
        user: field(2),
        password: field(3),
        name: field(4),
        type: fields[5] ?? '0',
        fertilizer: field(6),
        video: field(7),
      };
    });
}

/** Returns the site with the series. Of two sites with the same series the later one counts. */
export function siteOf<T extends SiteRecord>(sites: readonly T[], series: string): T | undefined {
  return sites.filter((site) => site.series === series).at(-1);
}

/** Types "3" and "4" are controllers and machines whose screens were drawn in the web editor. */
export function isGreenhouse(type: string): boolean {
  return type === '0' || type === '3';
}

export function isFertilizer(type: string): boolean {
  return type === '1' || type === '4';
}
