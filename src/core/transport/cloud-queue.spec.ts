/*
 * Runs the queue against a fake `fetch` and a fake clock, so that minutes of polling pass at once.
 * A test sets in `answersIn` which sites answer and how fast, sends messages and moves the clock
 * with `pass`. It then looks at how each message ended, at what left (`sent`), at what is still
 * under way (`open`) and at the peak of that (`most`). All of these, and the queue with what it
 * has learnt of the sites, start anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CloudQueue, RANK, Rank } from './cloud-queue';

/** How many milliseconds each site takes to answer; sites that are not named here never do. */
let answersIn: Record<string, number>;
let sent: string[];
let open: string[];
let most: number;
let queue: CloudQueue;

beforeEach(() => {
  vi.useFakeTimers();
  [answersIn, sent, open, most] = [{}, [], [], 0];
  queue = new CloudQueue();
  vi.stubGlobal('fetch', (site: string, { signal }: { signal: AbortSignal }) => {
    sent.push(site);
    open.push(site);
    most = Math.max(most, open.length);
    const close = () => open.splice(open.indexOf(site), 1);
    return new Promise((resolve, reject) => {
      const answer = () => {
        close();
        signal.removeEventListener('abort', abort);
        resolve(new Response('S'));
      };
      // Looked up when the request leaves: a later change of `answersIn` does not reach requests
      // that are already open.
      const timer = site in answersIn && setTimeout(answer, answersIn[site]);
      const abort = () => {
        if (timer) clearTimeout(timer);
        close();
        reject(signal.reason);
      };
      signal.addEventListener('abort', abort, { once: true });
    });
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Sends a message. `ended` becomes its answer, or the name of its failure. */
function send(site: string, rank: Rank) {
  const request = { url: site, body: '', headers: {}, credentials: true, timeoutMs: 15_000 };
  const sending = queue.send(site, rank, request);
  const result = { ended: '', abort: () => sending.abort() };
  sending.answer.then(
    ({ text }) => (result.ended = text),
    ({ failure }) => (result.ended = failure),
  );
  return result;
}

/**
 * The async variant lets promises settle between timers, which the queue needs to send the next
 * message after an answer.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const sites = (count: number, name: string) =>
  Array.from({ length: count }, (_, index) => `${name} ${index}`);

test('twenty silent sites at the head of a hundred hold up none of the others', async () => {
  const [silent, good] = [sites(20, 'silent'), sites(80, 'good')];
  for (const site of good) answersIn[site] = 50;
  const polls = [...silent, ...good].map((site) => send(site, RANK.poll));
  // A second poll of a site waits for the first.
  send('silent 0', RANK.poll);
  await pass(4000);
  expect(polls.slice(20).every(({ ended }) => ended === 'S')).toBe(true);
  // Polls keep to five of the six connections.
  expect(most).toBeLessThan(6);
  expect(new Set(open).size).toBe(open.length);

  // The next polls of the good sites are answered as soon, although the silent ones are still waited for.
  await pass(20_000);
  const again = good.map((site) => send(site, RANK.poll));
  await pass(4000);
  expect(again.every(({ ended }) => ended === 'S')).toBe(true);
  // The limit of 15 s counts the time under way, so twenty silent polls need 300 s of connection
  // time. With three long polls at a time that takes about 100 s.
  await pass(150_000);
  expect(polls.slice(0, 20).every(({ ended }) => ended === 'timeout')).toBe(true);
});

test('the next page has the values of all that answer before it waits for the silent', async () => {
  const all = [...sites(20, 'silent'), ...sites(80, 'good')];
  const good = all.slice(20);
  for (const site of good) answersIn[site] = 50;
  const before = all.map((site) => send(site, RANK.poll));
  await pass(4000);
  // Giving up the polls leaves the habits as they are: the silent sites have used up a turn
  // without ever answering, and so rank behind the good ones.
  before.filter(({ ended }) => !ended).forEach(({ abort }) => abort());

  // The first good sites are late for once, because the browser is busy with the new page.
  for (const site of good.slice(0, 15)) answersIn[site] = 600;
  all.forEach((site) => send(site, RANK.poll));
  // Each of these waits for the site's poll from the line above, as a site has one poll under way
  // at a time.
  const values = good.map((site) => send(site, RANK.poll));
  await pass(7000);
  expect(values.filter(({ ended }) => ended !== 'S')).toEqual([]);
});

test('where all sites are slow, their answers are waited for', async () => {
  const slow = sites(80, 'slow');
  for (const site of slow) answersIn[site] = 1000;
  const polls = [...sites(5, 'silent'), ...slow].map((site) => send(site, RANK.poll));
  // The first turn of 500 ms is too short for these sites. The first answer sets the average to
  // 1000 ms, and from then on a turn lasts at least twice that.
  await pass(30_000);
  expect(polls.filter(({ ended }) => ended === 'S')).toHaveLength(80);
});

test('a slow site answers in spite of the others that wait', async () => {
  answersIn['slow'] = 3000;
  const slow = send('slow', RANK.poll);
  sites(20, 'silent').forEach((site) => send(site, RANK.poll));
  // The first poll to exceed its turn keeps its connection. Here that is the slow one, so its 3 s
  // pass without a break.
  await pass(60_000);
  expect(slow.ended).toBe('S');
});

test('people find a connection whatever is polled, and no site takes them all', async () => {
  sites(9, 'silent').forEach((site) => send(site, RANK.poll));
  sites(6, '').forEach(() => send('opened', RANK.query));
  // Two of the six queries wait although a poll holds the fifth connection. That poll gives way to
  // `other` below.
  expect(open.filter((site) => site === 'opened')).toHaveLength(4);
  answersIn['other'] = 50;
  const other = send('other', RANK.query);
  await pass(50);
  expect(other.ended).toBe('S');
});

test('a command leaves at once; a query that gave way to it is asked again', async () => {
  const queries = ['a', 'b', 'c', 'd', 'e'].map((site) => send(site, RANK.query));
  send('a', RANK.command);
  for (const site of 'abcde') answersIn[site] = 50;
  const stop = send('a', RANK.command);
  // Five queries and the first command hold all six connections, so the second command takes the
  // place of a query.
  expect(open).toHaveLength(6);
  await pass(50);
  expect(stop.ended).toBe('S');
  await pass(15_050);
  // The four queries that stayed left before `answersIn` was filled, and time out. The one that
  // gave way leaves again when they end, and is answered.
  expect(queries.filter(({ ended }) => ended === 'S')).toHaveLength(1);
});

test('what is given up leaves its connection to the next', async () => {
  const left = sites(9, 'left').map((site) => send(site, RANK.query));
  // Each abort lets a waiting query leave, which the loop then gives up in its turn.
  left.forEach((query) => query.abort());
  await pass(0);
  expect(open).toEqual([]);
  expect(left.every(({ ended }) => ended === 'abort')).toBe(true);
});

test('the time limit counts from when a message leaves', async () => {
  const first = sites(5, 'first').map((site) => send(site, RANK.query));
  await pass(14_000);
  const last = send('last', RANK.query);
  // At 15 s the first five time out and the last one leaves, so its own limit ends at 30 s.
  await pass(1000);
  expect(first[0]?.ended).toBe('timeout');
  await pass(14_000);
  expect(last.ended).toBe('');
  await pass(1000);
  expect(last.ended).toBe('timeout');
});

test('a silent site is asked less and less, and at once when somebody opens it', async () => {
  answersIn['good'] = 50;
  const pollFor = async (ms: number) => {
    sent = [];
    for (let passed = 0; passed < ms; passed += 15_000) {
      send('good', RANK.poll);
      send('silent', RANK.poll);
      await pass(15_000);
    }
    return sent.filter((site) => site === 'silent').length;
  };
  // A poll fails after 15 s, and the rests that follow last 30, 60 and then 110 s. So the site is
  // asked at 0, 45, 120 and 255 s, and later every 135 s.
  expect(await pollFor(300_000)).toBeLessThan(6);
  expect(await pollFor(1_200_000)).toBeLessThan(12);

  answersIn['silent'] = 50;
  send('silent', RANK.query);
  await pass(50);
  // The answered query has ended the rest and cleared the misses, so each of the four polls
  // leaves.
  expect(await pollFor(60_000)).toBe(4);
});

test('a silent site that is back answers at the second round, however seldom it is asked', async () => {
  answersIn['good'] = 50;
  const round = async () => {
    send('good', RANK.poll);
    const poll = send('silent', RANK.poll);
    await pass(120_000);
    return poll.ended;
  };
  for (let silence = 0; silence < 9; silence++) {
    expect(await round()).not.toBe('S');
  }
  answersIn['silent'] = 50;
  // A silent site rests until at most 15 + 110 = 125 s after it was asked. The round at 120 s may
  // thus still fail at once, but the one at 240 s asks again.
  expect([await round(), await round()]).toContain('S');

  // For a user who wants to know now, a site that is back answers at the first round.
  delete answersIn['silent'];
  await round();
  answersIn['silent'] = 50;
  queue.wake();
  expect(await round()).toBe('S');
});

test('a line that was down makes no site silent', async () => {
  send('good', RANK.poll);
  await pass(15_000);
  answersIn['good'] = 50;
  // No site has answered since the first poll left, so its timeout starts no rest and this poll
  // leaves at once.
  const back = send('good', RANK.poll);
  await pass(50);
  expect(back.ended).toBe('S');
});
