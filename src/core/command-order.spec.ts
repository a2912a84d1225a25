import { expect, test } from 'vitest';
import { CommandOrder } from './command-order';

/** A device that answers when the test says so. */
function slowDevice() {
  const sent: string[] = [];
  const answers: (() => void)[] = [];
  const tell = (command: string) => () => {
    sent.push(command);
    return new Promise<void>((resolve) => answers.push(resolve));
  };
  const answer = async () => {
    answers.shift()!();
    await new Promise((resolve) => setTimeout(resolve));
  };
  return { sent, tell, answer };
}

test('a stop waits for no start, and is repeated when a start may have come in after it', async () => {
  const { sent, tell, answer } = slowDevice();
  const order = new CommandOrder();
  void order.start(tell('start'), () => true);
  const stopped = order.stop(tell('stop'));
  expect(sent).toEqual(['start', 'stop']);
  await answer();
  expect(sent).toHaveLength(2);
  await answer();
  expect(sent).toEqual(['start', 'stop', 'stop']);
  await answer();
  await stopped;
});

test('a start waits for what is under way, and is dropped if nobody wants it any more', async () => {
  const { sent, tell, answer } = slowDevice();
  const order = new CommandOrder();
  void order.start(tell('first'), () => true);
  let isWanted = true;
  void order.start(tell('second'), () => isWanted);
  expect(sent).toEqual(['first']);
  await answer();
  expect(sent).toEqual(['first', 'second']);
  void order.start(tell('third'), () => isWanted);
  isWanted = false;
  await answer();
  expect(sent).toEqual(['first', 'second']);
});
