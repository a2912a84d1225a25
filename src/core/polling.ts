import { Peer, polled } from './device';

/** Says of a device for whom it is asked: a person who waits, or nobody. */
export type Asker = <T extends Peer>(device: T) => T;

const byPerson: Asker = (device) => device;

/**
 * Repeated queries to one device: one timer, one request in flight, and no reply taken that belongs
 * to an earlier start. A page starts it on entry and stops it when it is left or destroyed.
 */
export class Polling<T> {
  private timer?: ReturnType<typeof setTimeout>;
  private ageTimer?: ReturnType<typeof setTimeout> | undefined;
  private round = 0;
  private asking?: Asker | undefined;

  constructor(
    private readonly options: {
      everyMs: number;
      /**
       * The device that is asked is to pass through `asker`: the first query after a start is a
       * person's, who opened a page or wants to see what a command did; the others give way to people.
       */
      ask: (asker: Asker) => Promise<T>;
      take: (reply: T) => void;
      fail?: (failure: unknown) => void;
      /** What was taken last is two rounds old, whatever holds up the next reply. */
      outdated?: () => void;
    },
  ) {}

  /** Asks at once or later, then `everyMs` after each query began, or as soon as a slower reply is in. */
  start(inMs = 0): void {
    this.stop();
    if (inMs > 0) this.timer = setTimeout(() => void this.run(byPerson), inMs);
    else void this.run(byPerson);
  }

  /**
   * Asks anew for a person who wants to know now. Who taps again while that is under way is answered by it:
   * otherwise a slow device would never get to answer.
   */
  refresh(): void {
    if (this.asking === byPerson) return;
    clearTimeout(this.timer);
    this.round++;
    void this.run(byPerson);
  }

  stop(): void {
    this.round++;
    this.asking = undefined;
    clearTimeout(this.timer);
    clearTimeout(this.ageTimer);
    this.ageTimer = undefined;
  }

  get isAsking(): boolean {
    return !!this.asking;
  }

  private async run(asker: Asker): Promise<void> {
    const { everyMs, ask, take, fail } = this.options;
    const { round } = this;
    const begunAt = Date.now();
    this.asking = asker;
    if (!this.ageTimer) this.watchAge(everyMs);
    try {
      const reply = await ask(asker);
      if (round !== this.round) return;
      // Where replies take long, so do the rounds.
      this.watchAge(Math.max(everyMs, Date.now() - begunAt));
      take(reply);
    } catch (failure) {
      if (round !== this.round) return;
      fail?.(failure);
    }
    // Taking the reply may have stopped or restarted the polling.
    if (round !== this.round) return;
    this.asking = undefined;
    const restMs = Math.max(0, begunAt + everyMs - Date.now());
    this.timer = setTimeout(() => void this.run(polled), restMs);
  }

  private watchAge(roundMs: number): void {
    const { outdated } = this.options;
    clearTimeout(this.ageTimer);
    if (outdated) this.ageTimer = setTimeout(outdated, 2 * roundMs);
  }
}

/** Of several queries under way only the newest may answer: `const isCurrent = latest.next()`. */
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
