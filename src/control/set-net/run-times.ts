import { toScaled } from '@core/numbers';

export interface RunTimes {
  forward: string;
  back: string;
}

/** Most motors take as long one way as the other: an entry left empty, or at zero, takes the other's time. */
export function completeTimes({ forward, back }: RunTimes): RunTimes {
  const isEmpty = (entry: string) => entry.trim() === '' || Number(entry) === 0;
  const first = isEmpty(forward) ? back : forward;
  const second = isEmpty(back) ? first : back;
  return isEmpty(first) ? { forward: '', back: '' } : { forward: first, back: second };
}

/** Seconds as the message carries them; undefined for what is none. */
export function secondsText(entry: string): string | undefined {
  const text = toScaled(entry, 1);
  return text && !text.startsWith('-') && text.length <= 9 ? text : undefined;
}
