/*
 * Runs the polling on a fake clock, so that seconds of queries, slow replies and silences pass at
 * once and in a fixed order. Most tests start a poll, move the clock, then compare the replies
 * taken with the number of queries asked. They stop their polls at the end, since running ones are
 * held in a set that the module shares.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Latest, Polling } from './polling';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const after = (ms: number, reply: number) =>
  new Promise<number>((resolve) => setTimeout(() => resolve(reply), ms));

function polling(replyAfterMs: number) {
  let asked = 0;
  const taken: number[] = [];
  const poll = new Polling({
    everyMs: 1000,
    // Each reply is the number of its query, so `taken` shows which queries were answered and
    // which were dropped.
    ask: () => after(replyAfterMs, ++asked),
    take: (reply) => void taken.push(reply),
  });
  return { poll, taken, asked: () => asked };
}

test('queries follow each other in time; a slow device gets one at a time', async () => {
  const quick = polling(100);
  const slow = polling(2500);
  quick.poll.start();
  slow.poll.start();
  await vi.advanceTimersByTimeAsync(5100);
  // Quick queries begin at 0, 1000 and so on to 5000 ms, the last answered at 5100. The slow ones
  // begin at 0, 2500 and 5000, each as soon as the reply before it is in.
  expect(quick.taken).toEqual([1, 2, 3, 4, 5, 6]);
  expect(slow.taken).toEqual([1, 2]);
  expect(slow.asked()).toBe(3);
  quick.poll.stop();
  slow.poll.stop();
  await vi.advanceTimersByTimeAsync(5000);
  expect(quick.asked() + slow.asked()).toBe(9);
});

test('a reply to a query from before a restart is dropped', async () => {
  const { poll, taken } = polling(500);
  poll.start();
  await vi.advanceTimersByTimeAsync(200);
  poll.start();
  await vi.advanceTimersByTimeAsync(600);
  // The first reply falls due at 500 ms, after the restart at 200 ms; the second arrives at 700.
  expect(taken).toEqual([2]);
  poll.stop();
  expect(vi.getTimerCount()).toBe(0);
});

test('who asks again and again gets the answer of a slow device', async () => {
  const { poll, taken, asked } = polling(900);
  poll.start();
  await vi.advanceTimersByTimeAsync(1200);
  expect(asked()).toBe(2);
  // The first tap asks anew, the others wait for that.
  for (let tap = 0; tap < 8; tap++) {
    poll.refresh();
    await vi.advanceTimersByTimeAsync(100);
  }
  // Query 2, begun by the timer at 1000 ms, would have answered at 1900, but the first tap at 1200
  // replaced it with query 3, due at 2100.
  expect([taken, asked()]).toEqual([[1], 3]);
  await vi.advanceTimersByTimeAsync(200);
  expect(taken).toEqual([1, 3]);
  poll.stop();
});

test('an answer is old after two rounds, however often somebody asks anew or leaves the page', async () => {
  let delayMs = 100;
  const ask = () => after(delayMs, 1);
  const poll = new Polling({ everyMs: 1000, ask, take: () => undefined });
  poll.start();
  await vi.advanceTimersByTimeAsync(5000);
  expect(poll.isOld()).toBe(false);
  delayMs = 100_000;
  await vi.advanceTimersByTimeAsync(1000);
  poll.refresh();
  await vi.advanceTimersByTimeAsync(600);
  // The last answer came at 5100 ms, so the values count as fresh until 7100. Asking anew at 6000
  // does not move that limit.
  expect(poll.isOld()).toBe(false);
  poll.stop();
  await vi.advanceTimersByTimeAsync(600);
  poll.start();
  // It gets a moment to answer, or each return to the page would begin with an alarm.
  await vi.advanceTimersByTimeAsync(300);
  expect(poll.isOld()).toBe(false);
  await vi.advanceTimersByTimeAsync(200);
  expect(poll.isOld()).toBe(true);
  delayMs = 100;
  poll.start();
  await vi.advanceTimersByTimeAsync(100);
  expect(poll.isOld()).toBe(false);
  poll.stop();
});

test('what a command has brought is new, and is followed on', async () => {
  const { poll, asked } = polling(10_000);
  poll.start();
  await vi.advanceTimersByTimeAsync(2500);
  expect(poll.isOld()).toBe(true);
  poll.renew();
  expect(poll.isOld()).toBe(false);
  await vi.advanceTimersByTimeAsync(2500);
  expect(poll.isOld()).toBe(true);
  await vi.advanceTimersByTimeAsync(6000);
  // The second query begins at 10000 ms, when the first reply arrives; `renew` itself asks
  // nothing.
  expect(asked()).toBe(2);
  poll.stop();
});

test('who looks at a page again after a while asks at once', async () => {
  const { poll, asked } = polling(100);
  poll.start();
  await vi.advanceTimersByTimeAsync(500);
  poll.wake();
  // Only 500 ms have passed since the last query began, less than the round of 1000.
  expect(asked()).toBe(1);
  // Timers stood still while the phone was asleep.
  vi.setSystemTime(Date.now() + 60_000);
  poll.wake();
  expect(asked()).toBe(2);
  poll.stop();
});

test('a failed query is told of and asked again', async () => {
  const fail = vi.fn();
  const poll = new Polling({
    everyMs: 1000,
    ask: () => Promise.reject('timeout'),
    take: fail,
    fail,
  });
  poll.start();
  await vi.advanceTimersByTimeAsync(1100);
  // `fail` also stands in for `take`, so a reply taken by mistake would appear among these calls.
  expect(fail.mock.calls).toEqual([
    ['timeout', true],
    ['timeout', false],
  ]);
  poll.stop();
});

test('only the newest of several queries is current', () => {
  const latest = new Latest();
  const [first, second] = [latest.next(), latest.next()];
  expect([first(), second()]).toEqual([false, true]);
  latest.cancel();
  expect(second()).toBe(false);
});
