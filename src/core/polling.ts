import { signal } from '@angular/core';
import { Peer, polled } from './device';

/** Says of a device for whom it is asked: a person who waits, or nobody. */
export type Asker = <T extends Peer>(device: T) => T;

const byPerson: Asker = (device) => device;

/** However slow its rounds are, a page that comes back to the eye asks anew after so long. */
const UNSEEN_MS = 15_000;

/** Where the device answers at once nothing shall flash: so long nothing is called old. */
const BLINK_MS = 400;

/** However slow the rounds are, a short silence costs no more. */
const RETRY_MS = 120_000;

/**
 * Repeated queries to one device: one timer, one request in flight, and no reply taken that belongs
 * to an earlier start. A page starts it on entry and stops it when it is left or destroyed.
 */
export class Polling<T> {
  private timer?: ReturnType<typeof setTimeout>;
  private ageTimer?: ReturnType<typeof setTimeout>;
  private round = 0;
  private asking?: Asker | undefined;
  private begunAt = 0;
  private oldAt = 0;
  private hasFailed = false;

  private readonly age = signal(false);
  /** The device has told nothing for two rounds: what is shown has to be marked so. */
  readonly isOld = this.age.asReadonly();

  constructor(
    private readonly options: {
      everyMs: number;
      /**
       * The device that is asked is to pass through `asker`: the first query after a start is a
       * person's, who opened a page or wants to see what a command did; the others give way to people.
       */
      ask: (asker: Asker) => Promise<T>;
      /** What it throws is a failure, too: an answer of no use makes nothing younger. */
      take: (reply: T) => void;
      /** It is news when all was well before, or a person has asked: the rest a user need not be told again. */
      fail?: (failure: unknown, isNews: boolean) => void;
    },
  ) {}

  /** Asks at once or later, then `everyMs` after each query began, or as soon as a slower reply is in. */
  start(inMs = 0): void {
    this.stop();
    running.add(this);
    this.oldAt ||= Date.now() + 2 * this.options.everyMs;
    this.watchAge();
    if (inMs > 0) this.timer = setTimeout(() => void this.run(byPerson), inMs);
    else void this.run(byPerson);
  }

  /**
   * Asks anew for a person who wants to know now. Who taps again while that is under way is answered by it:
   * otherwise a slow device would never get to answer.
   */
  refresh(): void {
    if (this.asking !== byPerson) this.start();
  }

  stop(): void {
    running.delete(this);
    this.round++;
    this.asking = undefined;
    clearTimeout(this.timer);
    clearTimeout(this.ageTimer);
  }

  /** Turns to another device. What is known of it from memory is old unless it answers at once. */
  forget(isFromMemory = false): void {
    this.stop();
    this.oldAt = isFromMemory ? Date.now() : 0;
    this.age.set(false);
    this.hasFailed = false;
  }

  /** The device has just told what is shown, though it was not asked here. */
  renew(lastsMs = this.options.everyMs): void {
    this.oldAt = Date.now() + 2 * lastsMs;
    this.age.set(false);
    if (running.has(this)) this.watchAge();
  }

  /** The phone was asleep or without a network, or another tab before the eyes. */
  wake(): void {
    // A slow device gets to answer first.
    const restMs = this.asking ? UNSEEN_MS : Math.min(this.options.everyMs, UNSEEN_MS);
    if (Date.now() - this.begunAt >= restMs) this.start();
  }

  private async run(asker: Asker): Promise<void> {
    const { everyMs, ask, take, fail } = this.options;
    const { round } = this;
    const begunAt = (this.begunAt = Date.now());
    this.asking = asker;
    try {
      const reply = await ask(asker);
      if (round !== this.round) return;
      take(reply);
      // Where replies take long, so do the rounds.
      this.renew(Math.max(everyMs, Date.now() - begunAt));
      this.hasFailed = false;
    } catch (failure) {
      if (round !== this.round) return;
      // Whoever wakes up next need not wait: the network may be back only now.
      this.begunAt = 0;
      const isNews = !this.hasFailed || asker === byPerson;
      this.hasFailed = true;
      fail?.(failure, isNews);
    }
    if (round !== this.round) return;
    this.asking = undefined;
    const roundMs = this.hasFailed ? Math.min(everyMs, RETRY_MS) : everyMs;
    const restMs = Math.max(0, begunAt + roundMs - Date.now());
    this.timer = setTimeout(() => void this.run(polled), restMs);
  }

  private watchAge(): void {
    clearTimeout(this.ageTimer);
    const leftMs = Math.max(this.oldAt - Date.now(), BLINK_MS);
    this.ageTimer = setTimeout(() => this.age.set(true), leftMs);
  }
}

const running = new Set<Pick<Polling<unknown>, 'wake'>>();

const wakeAll = () => {
  if (document.visibilityState === 'visible') [...running].forEach((polling) => polling.wake());
};
globalThis.document?.addEventListener('visibilitychange', wakeAll);
globalThis.addEventListener?.('online', wakeAll);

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
