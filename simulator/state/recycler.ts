import { dayText } from '../dates';

export const WAITING = '0';
export const TESTING = '10';
export const STOPPED = '11';

/** States that a mixing job passes through, each with its seconds. */
const JOB: readonly (readonly [state: string, seconds: number])[] = [
  ['12', 10],
  ['1', 60],
  ['2', 30],
  ['3', 60],
  ['4', 60],
  ['5', 30],
  ['6', 30],
];

interface RecyclerTest {
  boards: [recycler: string, machine: string];
  tank: string;
  /** Set doses of A, B, C, acid, D, E, F. */
  doses: string[];
}

export interface Recycler {
  state: string;
  jobStarted?: Date;
  workingGroup: number;
  /** What the job mixes: water share, EC, pH and the shares A to F. */
  target: string[];
  notToday: string;
  notice: string;
  level: string;
  heater: string;
  temperature: string;
  diameter: string;
  lastJob: string;
  test: RecyclerTest;
}

export function newRecycler(): Recycler {
  return {
    state: WAITING,
    workingGroup: 0,
    target: ['30', '2500', '65', '100', '200', '300', '0', '0', '0'],
    notToday: '0',
    notice: '就绪',
    level: '1000',
    heater: '7000',
    temperature: '200',
    diameter: '1000',
    lastJob: '20240501',
    test: {
      boards: ['0'.repeat(16), '0'.repeat(16)],
      tank: '0',
      doses: Array(7).fill('0'),
    },
  };
}

export function letRecyclerWork(recycler: Recycler, now: Date): void {
  if (!recycler.jobStarted) return;
  let left = (now.getTime() - recycler.jobStarted.getTime()) / 1000;
  for (const [state, seconds] of JOB) {
    recycler.state = state;
    left -= seconds;
    if (left < 0) return;
  }
  recycler.state = WAITING;
  recycler.lastJob = dayText(now);
  recycler.jobStarted = undefined;
}
