import { computed, signal } from '@angular/core';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { failureText } from '@core/failure';
import { Polling } from '@core/polling';
import { ReadingState } from '@core/reading';
import { TurningButton } from '@core/ui/stray-tap';

/** Manual and temporary control decide about the same, who controls the zone: their commands have one order. */
export const ZONE_CONTROL = 'zone control';

interface Options<T> {
  page: DevicePage;
  everyMs: number;
  ask: (zone: Device) => Promise<T>;
  isRunning: (reply: T) => boolean;
  /** Somebody else has started or ended it. */
  turned: (isRunning: boolean) => void;
  take: (reply: T) => void;
  fail?: (failure: unknown) => void;
}

/**
 * One way to take the zone on screen out of automatic control. The zone is read when its page opens, and again
 * and again from then on. People wait for the first answer only; the later ones lock nothing.
 */
export class ZoneControl<T> {
  private readonly polling: Polling<T>;
  private readonly answered = signal<ReadingState>('under way');
  readonly reading = this.answered.asReadonly();
  /** Something has been told of the zone: an empty page shows nothing old. */
  private readonly isKnown;
  readonly isOld = computed(() => this.isKnown() && this.polling.isOld());

  private readonly state;
  readonly isRunning = computed(() => this.state() === 'running');
  readonly offersStop = computed(() => this.state() !== 'idle');
  private readonly order = computed(() => this.options.page.orderOf(ZONE_CONTROL));
  readonly isStopping = computed(() => this.offersStop() && this.order().isStopping());
  readonly button = new TurningButton();

  constructor(private readonly options: Options<T>) {
    const { page, everyMs, ask, fail } = options;
    /** Nobody knows before a start is confirmed, nor when the zone can't be read. */
    this.state = page.perDevice<'idle' | 'running' | 'unknown'>(() => 'idle');
    this.isKnown = page.perDevice(() => false);
    this.polling = new Polling({
      everyMs,
      ask: (asker) => ask(asker(page.device())),
      take: (reply) => this.hear(reply),
      fail: (failure) => {
        if (this.reading() !== 'done') {
          this.answered.set({ failure: failureText(failure) });
          this.state.set('unknown');
        }
        fail?.(failure);
      },
    });
  }

  open(): void {
    this.answered.set('under way');
    this.polling.forget();
    this.polling.start();
  }

  leave(): void {
    this.polling.stop();
  }

  /** The zone is told something: what it answers to others meanwhile may be of before. */
  begin(isStart = false): void {
    if (isStart) this.state.set('unknown');
    this.polling.stop();
  }

  accept(isRunning: boolean): void {
    this.state.set(isRunning ? 'running' : 'idle');
    this.polling.renew();
  }

  fail(): void {
    this.state.set('unknown');
  }

  /** A command has ended. What none has told by now, only the zone can tell. */
  follow(): void {
    if (this.order().isBusy()) return;
    if (this.state() === 'unknown') return this.polling.start();
    this.answered.set('done');
    this.polling.start(this.options.everyMs);
  }

  /** A command of an earlier visit has ended. */
  refresh(): void {
    if (!this.order().isBusy()) this.polling.start();
  }

  private hear(reply: T): void {
    const { isRunning, turned, take } = this.options;
    const now = isRunning(reply);
    if (this.reading() === 'done' && this.state() === (now ? 'idle' : 'running')) {
      this.button.turn();
      turned(now);
    }
    this.state.set(now ? 'running' : 'idle');
    take(reply);
    this.isKnown.set(true);
    this.answered.set('done');
  }
}
