import {
  DestroyRef,
  ElementRef,
  Injectable,
  Signal,
  computed,
  inject,
  signal,
} from '@angular/core';
import { CLOUD, Peer } from './device';
import { GIVEN_UP, changeFailureText, failureText, isGivenUp } from './failure';
import { TextSection, textsOf } from './i18n/language';
import { changesEnded, isChanging, runChange } from './transport/changes';
import { TransportService } from './transport/transport.service';
import { AlertToastPresenter, Questions } from './ui/alert-toast-presenter';
import { FRAME_HIDDEN, FRAME_SHOWN } from './ui/frame-events';

const texts = {
  notDone: ['操作未成功：', 'not done: '],
} as const satisfies TextSection;

const TELLING_MS = 10_000;

/**
 * One stay of the user on a page. When the visit ends, queries still under way are given up. Changes go on, but
 * their answers no longer touch the page: if one fails, a notice tells the user, whatever page is open by then.
 */
export abstract class Visit<P extends Peer = Peer> {
  /** The device, or the cloud, that the page reads and changes. */
  abstract readonly device: Signal<P>;

  protected readonly message = inject(AlertToastPresenter);
  private readonly transport = inject(TransportService);

  /** The page's title as the user reads it. */
  heading = () => '';

  /** The devices that are taking a save, as text: a reopened page has a new object for the same device. */
  private readonly saves = signal<readonly string[]>([]);
  /** True while the device takes a save. Edits made meanwhile would be lost, so pages lock their fields. */
  readonly isSaving = computed(() => this.saves().includes(JSON.stringify(this.device())));
  private readonly awaitsChange = signal(false);
  /** True while a change that an earlier visit began is still on its way to the device. */
  readonly hasEarlierChange = this.awaitsChange.asReadonly();

  private visit = new AbortController();
  protected isShown = false;
  private isHidden = false;
  private isAsking = false;
  private opened?: () => void;
  private left?: () => void;
  private changed?: () => void;
  /** True once the user has tapped or typed in this visit. */
  private hasActed = false;
  /** True once `readToEdit` was called: it waits for earlier changes, so what it read needs no second reading. */
  private readsLate = false;

  constructor() {
    const page: HTMLElement = inject(ElementRef).nativeElement;
    page.addEventListener('ionViewWillEnter', () => this.open());
    page.addEventListener('ionViewWillLeave', () => this.leave());
    for (const action of ['click', 'input']) {
      page.addEventListener(action, () => (this.hasActed = true));
    }
    const unwatchFrame = this.watchFrame();
    inject(DestroyRef).onDestroy(() => {
      this.leave();
      unwatchFrame();
    });
  }

  /** Sets what the page does when a visit begins, such as reading the device. */
  whenOpened(work: () => void): void {
    this.opened = work;
  }

  /** Sets what the page does when a visit ends, such as stopping its polling. */
  whenLeft(work: () => void): void {
    this.left = work;
  }

  /**
   * Sets what the page does when a change of an earlier visit has ended, since the values read before that may be
   * out of date. Without this, the visit begins anew, unless the user has already tapped or typed something.
   */
  whenChanged(work: () => void): void {
    this.changed = work;
  }

  /** Begins a visit, and ends the present one first. Pages also call this to try again after a failure. */
  open(): void {
    this.leave();
    this.isShown = true;
    this.visit = new AbortController();
    this.hasActed = this.readsLate = false;
    void this.awaitChanges();
    this.opened?.();
  }

  /** Returns a function that tells whether the present visit still lasts. */
  moment(): () => boolean {
    const { signal } = this.visit;
    return () => !signal.aborted;
  }

  /**
   * Runs one exchange with the device on screen. Resolves to undefined when the exchange failed or the visit has
   * ended meanwhile. `failed` is called if the visit still lasts. After that only a failed change is reported, by a
   * notice on whatever page is open: queries were given up with the visit.
   */
  async send<T>(
    exchange: (device: P) => Promise<T>,
    failed: (why: string, failure: unknown) => void = () => undefined,
  ): Promise<{ value: T } | undefined> {
    const visit = this.visit.signal;
    const fail = this.teller(failed);
    try {
      const value = await exchange(this.device());
      return visit.aborted ? undefined : { value };
    } catch (failure) {
      fail(failure);
      return undefined;
    }
  }

  /** Returns a function that reports a failure: to `failed` while this visit lasts, afterwards by a notice. */
  protected teller(failed: (why: string, failure: unknown) => void): (failure: unknown) => void {
    const visit = this.visit.signal;
    const wasLeft = visit.aborted;
    const matter = this.matter();
    return (failure) => {
      if (!visit.aborted) failed(failureText(failure), failure);
      else if (!wasLeft && !isGivenUp(failure)) {
        const why = changeFailureText(failure, textsOf(texts).notDone);
        void this.message.toastWithSeconds(`${matter}: ${why}`, TELLING_MS);
      }
    };
  }

  /**
   * Like `send`, for a change of several steps. All steps go on when the page is left, and the next visit waits for
   * them. `work` must use the device that it is given, and may ask the user questions while the visit lasts.
   */
  protected change<T>(
    work: (device: P, questions: Questions) => Promise<T>,
    failed?: (why: string, failure: unknown) => void,
  ): Promise<{ value: T } | undefined> {
    const questions = new Questions(this.message, this.visit.signal);
    return this.send(
      (device) => runChange(device, (reachable) => work(reachable, questions)),
      failed,
    );
  }

  /** Like `change`, for a save by the user. Does nothing while the device is still taking another save. */
  async submit<T>(
    work: (device: P, questions: Questions) => Promise<T>,
    failed?: (why: string, failure: unknown) => void,
  ): Promise<{ value: T } | undefined> {
    if (this.isSaving()) return undefined;
    const device = JSON.stringify(this.device());
    this.saves.update((saves) => [...saves, device]);
    const ended = () => this.saves.update((saves) => saves.filter((one) => one !== device));
    return this.change((reachable, questions) => work(reachable, questions).finally(ended), failed);
  }

  /**
   * Reads a file or list that the user will edit and write back. The reading waits for the user's earlier changes,
   * because the next save would undo any that are missing. Live pages don't use it: a stop must be possible at once.
   */
  async readToEdit<T>(read: (device: P) => Promise<T>): Promise<T> {
    const device = this.device();
    const isCurrent = this.moment();
    this.readsLate = true;
    await changesEnded(device);
    if (!isCurrent()) throw GIVEN_UP;
    return read(device);
  }

  /**
   * Asks the user a yes-or-no question. Resolves to false when the visit ends before the answer, and when another
   * question is still open: a double tap must not ask twice.
   */
  async ask(header: string, text: string): Promise<boolean> {
    if (this.isAsking) return false;
    this.isAsking = true;
    try {
      return await this.message.OkCancel(header, text, this.visit.signal);
    } finally {
      this.isAsking = false;
    }
  }

  /** Asks for one line of text. Resolves to undefined when the user cancels or the visit ends. */
  prompt(header: string): Promise<string | undefined> {
    return this.message.prompt(header, this.visit.signal);
  }

  /** Names the page in notices that come after it was left. */
  protected matter(): string {
    return this.heading();
  }

  private async awaitChanges(): Promise<void> {
    const isCurrent = this.moment();
    this.awaitsChange.set(isChanging(this.device()));
    if (!this.awaitsChange()) return;
    await changesEnded(this.device());
    if (!isCurrent()) return;
    this.awaitsChange.set(false);
    if (this.changed) this.changed();
    else if (!this.hasActed && !this.readsLate) this.open();
  }

  protected leave(): void {
    if (!this.isShown) return;
    this.isShown = false;
    this.visit.abort();
    this.left?.();
    this.transport.endQueries();
  }

  /** A visit also ends when the frame that shows the page is hidden, and begins anew when it is shown again. */
  private watchFrame(): () => void {
    const hide = () => {
      this.isHidden = this.isShown;
      this.leave();
    };
    const show = () => {
      if (this.isHidden) this.open();
      this.isHidden = false;
    };
    globalThis.addEventListener?.(FRAME_HIDDEN, hide);
    globalThis.addEventListener?.(FRAME_SHOWN, show);
    return () => {
      globalThis.removeEventListener?.(FRAME_HIDDEN, hide);
      globalThis.removeEventListener?.(FRAME_SHOWN, show);
    };
  }
}

/** The visit of a page without a device: the cloud keeps its data. */
@Injectable()
export class CloudPage extends Visit {
  readonly device = signal(CLOUD);
}

/** For the `providers` of a page without a device. */
export const CLOUD_PAGE = [TransportService, CloudPage, { provide: Visit, useExisting: CloudPage }];
