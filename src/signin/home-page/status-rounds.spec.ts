/*
 * Checks which round's answer counts for a device, and what cancelling takes away: the round's
 * active flag, its shown progress and its requests.
 */
import { expect, it } from 'vitest';
import { Round, StatusRounds } from './status-rounds';

/**
 * Keeps a round running, because run ends it as soon as its work settles, and then no answer of it
 * would count.
 */
const never = () => new Promise<void>(() => undefined);

it('takes a device’s answer from the newest round that asked it', async () => {
  const rounds = new StatusRounds(() => undefined);
  const answers: Record<string, () => boolean> = {};
  void rounds.run(async (round) => {
    answers['old machine'] = round.ask('20000001');
    answers['house'] = round.ask('10000001');
    await never();
  });
  void rounds.run(async (round) => {
    answers['new machine'] = round.ask('20000001');
    await never();
  });
  const counting = () => Object.keys(answers).filter((device) => answers[device]?.());
  expect(counting()).toEqual(['house', 'new machine']);
  rounds.cancelAll();
  expect(counting()).toEqual([]);
});

it('ends a cancelled round with its requests and its progress', () => {
  const cancelled: string[] = [];
  const rounds = new StatusRounds((group) => cancelled.push(group));
  let running: Round | undefined;
  // The comma expression stores the round and returns the endless promise. Work starts before run
  // first waits, so the round is already set on the next line.
  void rounds.run((round) => ((running = round), never()), 3);
  if (running) rounds.advance(running, 2);
  expect(rounds.loading()).toMatchObject({ completed: 2, total: 3 });
  rounds.cancelAll();
  expect(running?.active).toBe(false);
  expect(rounds.loading()).toBeUndefined();
  expect(cancelled).toEqual(['home-page-inquiry-1']);
});
