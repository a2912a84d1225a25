import { Polling } from '@core/polling';

const FROM_HOUR = 18;
const EVERY_MS = 5000;

/**
 * In the evening a controller under manual control is told its relays again and again. Before that it is asked
 * each time: `take` tells it what it has then, unless somebody has ended manual control.
 */
export class EveningRepeat<T> {
  private readonly polling: Polling<T>;

  constructor(options: {
    ask: () => Promise<T>;
    take: (reply: T) => void;
    fail: (failure: unknown) => void;
  }) {
    this.polling = new Polling({ everyMs: EVERY_MS, ...options });
  }

  /** Does nothing before the evening; the hour is not looked at again. */
  start(): void {
    if (new Date().getHours() < FROM_HOUR) this.polling.stop();
    else this.polling.start(EVERY_MS);
  }

  stop(): void {
    this.polling.stop();
  }
}
