import { inject, signal } from '@angular/core';
import { Latest } from './polling';
import { failureText, isGivenUp } from './failure';
import { Visit } from './visit';

/** How far a page is with reading the device whose state it shows and changes. */
export type ReadingState = 'under way' | 'done' | { failure: string };

/** Reads the device of a page. Only the newest reading counts, and only until the page is left. */
export class Reading {
  private readonly visit = inject(Visit);
  private readonly latest = new Latest();
  private readonly current = signal<ReadingState>('under way');
  readonly state = this.current.asReadonly();

  /**
   * Asks, and hands the reply to `take`. Resolves to false when the reading failed (`failed` is called) or no longer
   * counts. An error thrown by `take` is a failure, too.
   */
  async read<T>(
    ask: () => Promise<T>,
    take: (reply: T) => void,
    failed: (why: string) => void = () => undefined,
  ): Promise<boolean> {
    const [isNewest, isVisited] = [this.latest.next(), this.visit.moment()];
    const isCurrent = () => isNewest() && isVisited();
    this.current.set('under way');
    try {
      const reply = await ask();
      if (!isCurrent()) return false;
      take(reply);
      this.current.set('done');
      return true;
    } catch (failure) {
      if (!isCurrent()) return false;
      const why = failureText(failure);
      this.current.set({ failure: why });
      if (!isGivenUp(failure)) failed(why);
      return false;
    }
  }
}
