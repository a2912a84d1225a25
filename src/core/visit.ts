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
 * A page as long as it is shown. What is still under way when the visit ends changes nothing on it any more:
 * queries are given up, changes go on, and the user is told wherever that is if they fail.
 */
export abstract class Visit<P extends Peer = Peer> {
  /** Who is asked and changed. */
  abstract readonly device: Signal<P>;

  protected readonly message = inject(AlertToastPresenter);
  private readonly transport = inject(TransportService);

  /** What the page is called on the screen. */
  heading = () => '';

  /** The devices that take something, as texts: the same one may have been opened anew since. */
  private readonly saves = signal<readonly string[]>([]);
  /** What is changed while the device takes what was saved would be lost. */
  readonly isSaving = computed(() => this.saves().includes(JSON.stringify(this.device())));
  private readonly awaitsChange = signal(false);
  /** The device is still being told something that an earlier visit began. */
  readonly isChanging = this.awaitsChange.asReadonly();

  private visit = new AbortController();
  protected isShown = false;
  private isHidden = false;
  private isAsking = false;
  private opened?: () => void;
  private left?: () => void;
  private changed?: () => void;
  /** The user has tapped or typed in this visit. */
  private hasActed = false;
  /** What it edits is read when earlier changes have ended, and so never out of date. */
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

  /** The page's own part of a visit's beginning, such as reading the device. */
  whenOpened(work: () => void): void {
    this.opened = work;
  }

  /** The page's own part of its end, such as stopping to ask again and again. */
  whenLeft(work: () => void): void {
    this.left = work;
  }

  /**
   * What to do when a command of an earlier visit has ended: what this one has read may be out of date. By
   * itself a page begins its visit anew, unless that might cost what the user has typed meanwhile.
   */
  whenChanged(work: () => void): void {
    this.changed = work;
  }

  /** Begins the visit. One that lasts is left first, such as for another try after a failure. */
  open(): void {
    this.leave();
    this.isShown = true;
    this.visit = new AbortController();
    this.hasActed = this.readsLate = false;
    void this.awaitChanges();
    this.opened?.();
  }

  /** Tells later whether this is still the same visit. */
  moment(): () => boolean {
    const { signal } = this.visit;
    return () => !signal.aborted;
  }

  /**
   * One exchange with the device on screen. Gives nothing when it failed, which `failed` is told, and when
   * the visit has ended meanwhile.
   *
   * Queries are given up when the page is left; so whatever fails after that was to change something, and
   * the user is told wherever that may be.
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

  /** For what may fail later: tells `failed`, or the user wherever that is, if this visit has ended by then. */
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
   * The same for a change of several steps: none of them ends with the page, and whoever comes back waits for
   * all of them. `work` is given the device for it, and what may be asked until the page is left.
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

  /** A change by the user. It must not be sent twice: nothing happens while another one is under way. */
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
   * Reads what is to be edited and written back. One's own earlier changes must be in it, or the next save
   * would undo them: it waits until they have ended. Not for live pages, where a stop must be possible at once.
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
   * A question. It closes with the visit, and then counts as answered with no. So does one that a second
   * tap would ask while the first is open: its yes would be taken for what has changed meanwhile.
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

  /** Asks for one line of text. Undefined where a question would be answered with no. */
  prompt(header: string): Promise<string | undefined> {
    return this.message.prompt(header, this.visit.signal);
  }

  /** What the user is told of when the page is left: the page, in words. */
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

  /** A frame that is put out of sight is left, too. */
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

/** That of a page without a device, whose data the cloud keeps. */
@Injectable()
export class CloudPage extends Visit {
  readonly device = signal(CLOUD);
}

/** For the `providers` of such a page. */
export const CLOUD_PAGE = [TransportService, CloudPage, { provide: Visit, useExisting: CloudPage }];
