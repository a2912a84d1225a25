import { HistoryRecord } from '@core/services/zone-queries';

interface Quantity {
  key: string;
  zh: string;
  en: string;
  of(record: HistoryRecord): number;
}

/** What the history line can show. */
export const QUANTITIES = [
  { key: 't', zh: '温度', en: 'Temperature', of: (record) => record.temperature },
  { key: 'h', zh: '湿度', en: 'Humility', of: (record) => record.wet },
  { key: 'l', zh: '光照', en: 'Lux', of: (record) => Number(record.lux) },
] as const satisfies Quantity[];

const PAGE = 30;
/** A controller keeps at most one record a minute: whatever it sends beyond a day's would repeat. */
const MOST_PAGES = (24 * 60) / PAGE;

/** A whole day, read page by page. */
export async function readDay(
  readPage: (first: number) => Promise<HistoryRecord[]>,
): Promise<HistoryRecord[]> {
  const day: HistoryRecord[] = [];
  for (let page = 0; page < MOST_PAGES; page++) {
    const records = await readPage(page * PAGE);
    day.push(...records.filter(isMeasured));
    if (records.length < PAGE) break;
  }
  return day;
}

/** Controllers fill gaps with a temperature of zero. */
function isMeasured({ temperature }: HistoryRecord): boolean {
  return !(temperature >= 0 && temperature < 1);
}

/** "10-06 14:30" for a record of the day `yyyyMMdd`. */
export function recordLabel(day: string, { hour, minu }: HistoryRecord): string {
  return `${day.slice(4, 6)}-${day.slice(6, 8)} ${hour}:${minu}`;
}
