import { Peer, polled } from './device';

/** Says of a device for whom it is asked: a person who waits, or nobody. */
export type Asker = <T extends Peer>(device: T) => T;

/**
 * Repeated questions to one device: one timer, one request in flight, and no reply taken that belongs
 * to an earlier start. A page starts it on entry and stops it when it is left or destroyed.
 */
export class Polling<T> {
  private timer?: ReturnType<typeof setTimeout>;
  private round = 0;
  private asking = false;

  constructor(
    private readonly options: {
      everyMs: number;
      /**
       * The device that is asked is to pass through `asker`: the first question after a start is a
       * person's, who opened a page or wants to see what a command did; the others give way to people.
       */
      ask: (asker: Asker) => Promise<T>;
      take: (reply: T) => void;
      fail?: (failure: unknown) => void;
    },
  ) {}

  /** Asks at once or later, then `everyMs` after each question began, or as soon as a slower reply is in. */
  start(inMs = 0): void {
    this.stop();
    const round = this.round;
    if (inMs > 0) this.timer = setTimeout(() => void this.run(round, (device) => device), inMs);
    else void this.run(round, (device) => device);
  }

  stop(): void {
    this.round++;
    this.asking = false;
    clearTimeout(this.timer);
  }

  get isAsking(): boolean {
    return this.asking;
  }

  private async run(round: number, asker: Asker): Promise<void> {
    const { everyMs, ask, take, fail } = this.options;
    const due = Date.now() + everyMs;
    this.asking = true;
    try {
      const reply = await ask(asker);
      if (round !== this.round) return;
      take(reply);
    } catch (failure) {
      if (round !== this.round) return;
      fail?.(failure);
    }
    // Taking the reply may have stopped or restarted the polling.
    if (round !== this.round) return;
    this.asking = false;
    this.timer = setTimeout(() => void this.run(round, polled), Math.max(0, due - Date.now()));
  }
}

/** Of several questions under way only the newest may answer: `const isCurrent = latest.next()`. */
export class Latest {
  private newest = 0;

  next(): () => boolean {
    const mine = ++this.newest;
    return () => mine === this.newest;
  }

  /** Drops every answer still to come. */
  cancel(): void {
    this.newest++;
  }
}
