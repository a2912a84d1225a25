import { signal } from '@angular/core';
import { Peer, polled } from './device';

/** Marks a device for a query: `polled` when the app repeats it by itself, unchanged when a person waits for it. */
export type Asker = <T extends Peer>(device: T) => T;

const byPerson: Asker = (device) => device;

/** A page that becomes visible again asks anew if its last query is older than this, however rarely it polls. */
const UNSEEN_MS = 15_000;

/** Values from memory are marked as old only after this time, so that no mark flashes when the device answers at once. */
const BLINK_MS = 400;

/** After a failure the next query follows within this time, however rarely the page polls. */
const RETRY_MS = 120_000;

/**
 * Repeats a query to one device. There is one timer and one request in flight, and replies that belong to an earlier
 * start are dropped. A page starts its polling when it is entered and stops it when it is left.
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
  /** True when no answer came for two rounds: the page then marks its values as old. */
  readonly isOld = this.age.asReadonly();

  constructor(
    private readonly options: {
      everyMs: number;
      /**
       * Sends the query to `asker(device)`. This marks all queries but the first after a start as polled, so that
       * they give way to what people do.
       */
      ask: (asker: Asker) => Promise<T>;
      /** Takes a reply. If this throws, the reply counts as a failure and the values stay old. */
      take: (reply: T) => void;
      /** Takes a failure. `isNews` is false for one that repeats, which the user need not be told again. */
      fail?: (failure: unknown, isNews: boolean) => void;
    },
  ) {}

  /** Asks after `inMs`, then `everyMs` after each query began, or as soon as a slower reply has arrived. */
  start(inMs = 0): void {
    this.stop();
    running.add(this);
    this.oldAt ||= Date.now() + 2 * this.options.everyMs;
    this.watchAge();
    if (inMs > 0) this.timer = setTimeout(() => void this.run(byPerson), inMs);
    else void this.run(byPerson);
  }

  /**
   * Asks now, for a person. Does nothing while such a query is under way: with an impatient user a slow device would
   * otherwise never get to answer.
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

  /** Turns to another device. Values shown from memory are marked as old unless the device answers at once. */
  forget(isFromMemory = false): void {
    this.stop();
    this.oldAt = isFromMemory ? Date.now() : 0;
    this.age.set(false);
    this.hasFailed = false;
  }

  /** Marks the values as fresh, after the device has sent them in answer to something else. */
  renew(lastsMs = this.options.everyMs): void {
    this.oldAt = Date.now() + 2 * lastsMs;
    this.age.set(false);
    if (running.has(this)) this.watchAge();
  }

  /** Asks anew after the phone was asleep or offline, or another tab was shown. */
  wake(): void {
    // A query under way gets time to be answered, since the device may be slow.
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
      // A device that takes longer than a round to answer is not silent.
      this.renew(Math.max(everyMs, Date.now() - begunAt));
      this.hasFailed = false;
    } catch (failure) {
      if (round !== this.round) return;
      // The next `wake` asks at once, since the network may only be back then.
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

/** Tells whether a query is still the newest of its kind: `const isCurrent = latest.next()`. */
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
