import { itemNumbers } from '../list-items';
import { Block, ConfigDraft, ConfigReader } from '../store/config-store';

/** The day's periods in their order, numbered from 1. Each holds its rules and devices and takes them along. */
export const PERIODS: Block = 'rule.1.group.';

export const periodBlock = (period: number): Block => `${PERIODS}${period}.`;

/** When each period starts, "HH:mm:ss" as stored; period 1 comes first. */
export function readStarts(config: ConfigReader): string[] {
  return itemNumbers(config, PERIODS).map(
    (period) => config.get(`${periodBlock(period)}start`) ?? '',
  );
}

/** Adds an empty period, or a copy of another, at its time of day; gives its number. */
export function addPeriod(draft: ConfigDraft, start: string, copied?: number): number {
  const later = readStarts(draft).findIndex((other) => other > start);
  const order: (number | undefined)[] = itemNumbers(draft, PERIODS);
  const position = later < 0 ? order.length : later;
  order.splice(position, 0, copied);
  draft.arrange(PERIODS, order);
  const period = periodBlock(position + 1);
  draft.set(`${period}start`, start);
  if (copied === undefined) {
    draft.set('rule.1.dev', 1);
    draft.set(`${period}rule.size`, 0);
  }
  openEnds(draft);
  return position + 1;
}

export function removePeriod(draft: ConfigDraft, period: number): void {
  draft.removeItem(PERIODS, period);
  openEnds(draft);
}

/** Brings the periods into the order of the day; gives the new number of the given one. */
export function sortPeriods(draft: ConfigDraft, followed: number): number {
  const starts = readStarts(draft);
  const isLater = (a: number, b: number) => Number(starts[a - 1]! > starts[b - 1]!);
  const order = itemNumbers(draft, PERIODS).sort((a, b) => isLater(a, b) - isLater(b, a));
  draft.arrange(PERIODS, order);
  return order.indexOf(followed) + 1;
}

/** Each period lasts until the next one starts. */
function openEnds(draft: ConfigDraft): void {
  for (const period of itemNumbers(draft, PERIODS))
    draft.set(`${periodBlock(period)}end`, '00:00:00');
}
