import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Round, StatusRounds, rotated, roundDeadline } from './status-rounds';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const never = () => new Promise<void>(() => undefined);

it('takes a device’s answer from the newest round that asked it', async () => {
  const rounds = new StatusRounds(() => undefined);
  const answers: Record<string, () => boolean> = {};
  void rounds.run(
    async (round) => {
      answers['old machine'] = round.ask('20000001');
      answers['house'] = round.ask('10000001');
      await never();
    },
    { deadlineMs: 13_000 },
  );
  void rounds.run(
    async (round) => {
      answers['new machine'] = round.ask('20000001');
      await never();
    },
    { deadlineMs: 13_000 },
  );
  const counting = () => Object.keys(answers).filter((device) => answers[device]?.());
  expect(counting()).toEqual(['house', 'new machine']);
  rounds.cancelAll();
  expect(counting()).toEqual([]);
});

it('ends a hanging round at its deadline, with its requests and its progress', () => {
  const cancelled: string[] = [];
  const rounds = new StatusRounds((group) => cancelled.push(group));
  let running: Round | undefined;
  void rounds.run((round) => ((running = round), never()), { deadlineMs: 13_000, total: 3 });
  if (running) rounds.advance(running, 2);
  expect(rounds.loading()).toMatchObject({ completed: 2, total: 3 });
  vi.advanceTimersByTime(13_000);
  expect(running?.active).toBe(false);
  expect(rounds.loading()).toBeUndefined();
  expect(cancelled).toEqual(['home-page-inquiry-1']);
});

it('gives a round time for its machines, but never more than a minute', () => {
  expect([0, 1, 2, 3, 5, 60].map(roundDeadline)).toEqual([
    13_000, 25_000, 25_000, 49_000, 60_000, 60_000,
  ]);
});

it('lets every machine be among the first in its turn', () => {
  const firsts = [0, 1, 2, 3, 4, 5].map((round) => rotated([0, 1, 2, 3, 4], round)[0]);
  expect(firsts).toEqual([0, 2, 4, 1, 3, 0]);
});
