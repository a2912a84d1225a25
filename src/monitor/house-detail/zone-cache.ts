/** The last live state of each zone, so that a page shows it before the network answers. */

const FRESH_MS = 30_000;

interface ZoneKey {
  series: string;
  serial: string;
}

const textKey = ({ series, serial }: ZoneKey) => `HOUSE_DETAIL_DATA_${series}_${serial}`;
const timeKey = ({ series, serial }: ZoneKey) => `HOUSE_DETAIL_DATA_TIME_${series}_${serial}`;

export function isZoneText(text: string | null | undefined): text is string {
  return !!text?.startsWith('00');
}

export const zoneCache = {
  read(zone: ZoneKey): string | undefined {
    const text = localStorage.getItem(textKey(zone));
    return zone.series && zone.serial && isZoneText(text) ? text : undefined;
  },

  isFresh(zone: ZoneKey, now = Date.now()): boolean {
    const time = Number(localStorage.getItem(timeKey(zone)) || NaN);
    return time > 0 && time <= now && now - time <= FRESH_MS;
  },

  /** The state is about to change: it will do to look at, but not for half a minute. */
  expire(zone: ZoneKey): void {
    localStorage.removeItem(timeKey(zone));
  },

  /** Without a time the text counts as old: another page handed it over. */
  store(zone: ZoneKey, text: string, time?: number): void {
    if (!zone.series || !zone.serial) return;
    try {
      localStorage.setItem(textKey(zone), text);
      if (time !== undefined) localStorage.setItem(timeKey(zone), String(time));
      // The configuration pages hand it back when they return here.
      localStorage.setItem('session_data', text);
    } catch (error) {
      console.error('保存温室详情缓存失败:', error);
    }
  },
};
