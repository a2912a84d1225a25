import { dayText } from '@core/dates';
import { CutReply, failureText } from '@core/failure';
import { DailyHistory, joinDays } from './daily-history';
import { inParallel } from './in-parallel';
import { inRanges } from './ranges';

/** So many days in a row without an answer: the controller is off, and each further one would cost as long. */
const SILENT_DAYS = 3;

interface DayQueries {
  readonly query: (day: string) => Promise<{ history: DailyHistory; isWhole: boolean }>;
  /** Ends those that are still under way. */
  readonly cancel: () => void;
  readonly isWanted: () => boolean;
  readonly progressed: (day: string, done: number) => void;
}

/** Reads days (`yyyyMMdd`), a few at a time, and says in a line for each reason what is missing of them. */
export async function readDays(
  days: readonly string[],
  { query, cancel, isWanted, progressed }: DayQueries,
): Promise<{ history: DailyHistory; missing: readonly string[] }> {
  const histories = new Map<string, DailyHistory>();
  const missing = new Map<string, Set<string>>();
  let done = 0;
  let silent = 0;
  const isSilent = () => silent >= SILENT_DAYS;
  const miss = (day: string, failure: unknown) => {
    // Devices may refuse a day that is still to come: nothing is missing there.
    if (day > dayText(new Date())) return;
    const why = failureText(failure);
    missing.set(why, (missing.get(why) ?? new Set()).add(day));
  };
  await inParallel(days, async (day) => {
    if (!isWanted()) return;
    try {
      if (isSilent()) throw 'timeout';
      const { history, isWhole } = await query(day);
      histories.set(day, history);
      silent = 0;
      if (!isWhole) miss(day, new CutReply());
    } catch (failure) {
      const wasSilent = isSilent();
      if (!wasSilent) silent = failure === 'timeout' ? silent + 1 : 0;
      miss(day, wasSilent ? 'timeout' : failure);
      if (isSilent() && !wasSilent) cancel();
    }
    if (isWanted()) progressed(day, ++done);
  });
  return {
    history: joinDays(days.flatMap((day) => histories.get(day) ?? [])),
    missing: [...missing].map(([why, some]) => `${inRanges(some, days)}: ${why}`),
  };
}
