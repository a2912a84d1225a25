/*
 * Checks in which order commands reach a device whose answers the test holds back. Messages are
 * logged in `sent` at the moment they leave, while their promises stay open until `answer` settles
 * them, so a test can let an older message end after a newer one. Expectations placed directly
 * after a call rely on `CommandOrder` sending synchronously when nothing has to be waited for.
 * Most checks compare the whole log, which also shows messages that must not have been sent.
 */
import { expect, test } from 'vitest';
import { CommandOrder } from './command-order';

/** A device that answers when the test says so. */
function slowDevice() {
  const order = new CommandOrder();
  const sent: string[] = [];
  const waiting: { command: string; answer: () => void }[] = [];
  const send = (command: string) => () => {
    sent.push(command);
    // The name "refused" makes the device reject, so a test picks failure by the command it sends.
    return new Promise<string>((resolve, reject) =>
      waiting.push({
        command,
        answer: () => (command === 'refused' ? reject(command) : resolve(command)),
      }),
    );
  };
  return {
    order,
    sent,
    send,
    start: (command: string) => order.start(command, send(command)),
    stop: () => order.stop(send('stop')),
    /** To the oldest command without one, or to the one named */
    answer: async (to = waiting[0]!.command) => {
      const [asked] = waiting.splice(
        waiting.findIndex(({ command }) => command === to),
        1,
      );
      asked!.answer();
      // A timer runs after the pending promise callbacks, so whatever the answer sets off has been
      // sent before the test looks at `sent`.
      await new Promise((resolve) => setTimeout(resolve));
    },
  };
}

test('a command goes once, and another one in its turn, also after a refusal', async () => {
  const { sent, start, answer } = slowDevice();
  // The expectation is attached before the device refuses, so the rejection never stands without a
  // handler.
  const refused = expect(start('refused')).rejects.toBe('refused');
  const again = start('refused');
  const second = start('second');
  expect(await again).toBeUndefined();
  expect(sent).toEqual(['refused']);
  await answer();
  await refused;
  expect(sent).toEqual(['refused', 'second']);
  await answer();
  expect(await second).toEqual({ value: 'second' });
  // The same name is sent again here, because the earlier "second" has ended and only commands
  // under way are compared.
  void start('second');
  expect(sent).toEqual(['refused', 'second', 'second']);
});

test('a command that something else was commanded after is meant anew', async () => {
  const { sent, start, answer } = slowDevice();
  // The third command differs from the newest one, "off", and is kept. The fourth equals the
  // newest and is dropped, so three answers are enough.
  for (const command of ['on', 'off', 'on', 'on']) void start(command);
  for (let i = 0; i < 3; i++) await answer();
  expect(sent).toEqual(['on', 'off', 'on']);
});

test('a stop waits for nothing, drops what waits, and holds against what comes in late', async () => {
  const { order, sent, start, stop, answer } = slowDevice();
  const first = start('first');
  const waiting = start('waiting');
  const stopped = stop();
  expect(sent).toEqual(['first', 'stop']);
  expect(order.isStopping()).toBe(true);
  // This start clears the unanswered stop, so the device could be stopped again. It still waits
  // for the stop itself, which was not overtaken.
  const next = start('first');
  expect(order.isStopping()).toBe(false);
  await answer();
  expect(await first).toBeUndefined();
  // "first" ended before the stop was answered and may have reached the device after it. The stop
  // is therefore sent a second time before the next start gets its turn.
  await answer();
  expect(sent).toEqual(['first', 'stop', 'stop']);
  await answer();
  expect(await stopped).toEqual({ value: 'stop' });
  expect(await waiting).toBeUndefined();
  expect(sent).toEqual(['first', 'stop', 'stop', 'first']);
  await answer();
  expect(await next).toEqual({ value: 'first' });
  expect(order.isBusy()).toBe(false);
});

test('what becomes of a stop is told at once, though a start from before it is still silent', async () => {
  const { order, sent, send, start, answer } = slowDevice();
  const failures: unknown[] = [];
  void start('silent');
  const stopped = order.stop(send('refused'), (failure) => failures.push(failure));
  const refused = expect(stopped).rejects.toBe('refused');
  await answer('refused');
  await refused;
  // The silent start is still in the list of commands, but it is overtaken and does not count as
  // busy.
  expect(order.isBusy()).toBe(false);
  // Only now has the older message ended, so the stop is repeated in the background. Its second
  // failure can no longer reach `stopped` and goes to the callback instead.
  await answer('silent');
  expect(sent).toEqual(['silent', 'refused', 'refused']);
  await answer('refused');
  expect(failures).toEqual(['refused']);
});

test('a stop can be tapped again once it was answered, though the start is still silent', async () => {
  const { order, sent, start } = slowDevice();
  void start('silent');
  const stop = () => order.stop(() => Promise.resolve(sent.push('stop')));
  void stop();
  // The first stop is not answered yet at this point, so the second tap sends nothing.
  expect(await stop()).toBeUndefined();
  await new Promise((resolve) => setTimeout(resolve));
  // This tap accounts for the second "stop" in the log: the background repeat still waits for the
  // silent start.
  void stop();
  expect(sent).toEqual(['silent', 'stop', 'stop']);
});

test('the last stop counts, though a start was tapped after the first one and neither is answered', async () => {
  const { order, sent, start, stop, answer } = slowDevice();
  void stop();
  void start('start');
  void stop();
  expect(await stop()).toBeUndefined();
  expect(sent).toEqual(['stop', 'stop']);
  // This answers the first stop. An answered stop clears the flag only if it is its own, so the
  // second one keeps `isStopping` true.
  await answer();
  expect(order.isStopping()).toBe(true);
  await answer();
  expect(sent).toEqual(['stop', 'stop']);
  expect(order.isBusy()).toBe(false);
});

test('what is looked up for a command that a stop overtakes is not acted upon', async () => {
  const { order, sent, send, stop, answer } = slowDevice();
  // The look-up is not the command itself: the start does not count as sent yet, so the stop finds
  // no older message and is not repeated.
  const started = order.start('start', send('start'), send('look-up'));
  expect(sent).toEqual(['look-up']);
  void stop();
  await answer();
  expect(await started).toBeUndefined();
  expect(sent).toEqual(['look-up', 'stop']);
});

test('a command whose look-up fails is not sent, and says so', async () => {
  const { order, sent, send } = slowDevice();
  const started = order.start('start', send('start'), () => Promise.reject('timeout'));
  await expect(started).rejects.toThrow('操作未发送\ntimeout');
  expect(sent).toEqual([]);
});

test('who commands anew after a stop neither waits for an unanswered start nor is stopped with it', async () => {
  const { order, sent, start } = slowDevice();
  let lose!: (failure: string) => void;
  void order.start('lost', () => new Promise((_, reject) => (lose = reject)));
  const stopped = order.stop(() => Promise.resolve(sent.push('stop')));
  await new Promise((resolve) => setTimeout(resolve));
  // The lost start is overtaken, so "next" does not queue behind it.
  void start('next');
  expect(sent).toEqual(['stop', 'next']);
  // The stop was waiting for this end to repeat itself, but "next" is the newest command by now. A
  // repeat would switch off what was just commanded.
  lose('timeout');
  await stopped;
  expect(sent).toEqual(['stop', 'next']);
});

test('the app repeats without delaying anybody, and what is commanded holds against it', async () => {
  const { order, sent, send, answer } = slowDevice();
  const tap = (name: string) => order.start(name, send(name), undefined, send(`${name} again`));
  void order.repeat(send('repeat'));
  void tap('first');
  const second = tap('second');
  // Dropped rather than queued, because the user's commands are under way.
  void order.repeat(send('not now'));
  expect(sent).toEqual(['repeat', 'first']);
  await answer('first');
  expect(sent).toEqual(['repeat', 'first', 'second']);
  await answer('second');

  // "first" and "second" both had this message open when they were sent. Only "second" is sent
  // again, being the newest.
  await answer('repeat');
  void tap('third');
  expect(sent.slice(3)).toEqual(['second again', 'third']);
  // "third" left while "second again" was unanswered, so it has to be repeated in turn once that
  // one ends.
  await answer('third');
  await answer('second again');
  expect(await second).toEqual({ value: 'second' });
  expect(sent.slice(5)).toEqual(['third again']);
});

test('a start after a stop holds against an older one that comes in late', async () => {
  const { order, sent, send, start, stop, answer } = slowDevice();
  void start('late');
  void stop();
  await answer('stop');
  void order.start('next', send('next'), undefined, send('next again'));
  await answer('next');
  // Both the stop and "next" were waiting for this answer. The stop is no longer the newest, so
  // only "next" is repeated.
  await answer('late');
  expect(sent).toEqual(['late', 'stop', 'next', 'next again']);
});
