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

  /** Marks the state as old because it is about to change: pages still show it, but ask for a new one at once. */
  expire(zone: ZoneKey): void {
    localStorage.removeItem(timeKey(zone));
  },

  /**
   * `time` is when the controller sent the text. Without it the time stored before stays: a text that another page has
   * handed over has none, and counts as old.
   */
  store(zone: ZoneKey, text: string, time?: number): void {
    if (!zone.series || !zone.serial) return;
    try {
      localStorage.setItem(textKey(zone), text);
      if (time !== undefined) localStorage.setItem(timeKey(zone), String(time));
      // The configuration pages hand this copy over when they lead back here.
      localStorage.setItem('session_data', text);
    } catch (error) {
      console.error('保存温室详情缓存失败:', error);
    }
  },
};
