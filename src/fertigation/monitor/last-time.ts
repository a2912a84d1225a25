/** When a group was watered last, as it is picked: `MM-dd` and `HH:mm`. */
export interface LastTime {
  date: string;
  time: string;
}

/** Of the machine's text "05-12 08:40". */
export function readLastTime(text: string): LastTime {
  const [, month, day, time] = /^(\d\d).(\d\d).(\d\d:\d\d)/.exec(text) ?? [];
  return time === undefined ? { date: '', time: '' } : { date: `${month}-${day}`, time };
}

/** Machines tell no year and count every watering as one of this. */
const YEAR = '2020';

/** Undefined until both are picked. */
export function lastTimeText({ date, time }: LastTime): string | undefined {
  return date && time ? `${YEAR}${date.replace('-', '')} ${time}:00` : undefined;
}
