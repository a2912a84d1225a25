import {
  DestroyRef,
  ElementRef,
  Injectable,
  WritableSignal,
  computed,
  inject,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ParamMap, Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { skip } from 'rxjs';
import { Device, DeviceKind, deviceQueryParams, isSameDevice, readDevice } from './device';
import { common } from './i18n/common';
import { TextSection, textsOf } from './i18n/language';
import { Save, Saved, saveOnto } from './save-onto';
import { ConfigFileQueryService } from './services/config-files';
import { NameConfigService } from './services/name-config';
import { HouseSession } from './session/house-session';
import { lastDevice } from './session/last-device';
import { changesEnded, isChanging, runChange } from './transport/changes';
import { TransportService } from './transport/transport.service';
import { TransportErrorText, changeFailureText, failureText, isGivenUp } from './failure';
import { AlertToastPresenter, Questions } from './ui/alert-toast-presenter';
import { WayBack } from './way-back';

const texts = {
  notDone: ['操作未成功：', 'not done: '],
} as const satisfies TextSection;

/** Why a visit ended: the page was left, and did not just begin anew. */
const LEFT = 'left';
const TELLING_MS = 10_000;

/** How far a page is with asking the controller how its outputs are called. */
type Naming = 'not asked' | 'under way' | 'done' | { failure: string };

/**
 * What pages of one device do alike. The device is the one that the page's address names, and a visit
 * lasts while the page shows it: what is still under way when the visit ends changes nothing any more.
 */
@Injectable()
export class DevicePage {
  protected readonly session = inject(HouseSession);
  protected readonly message = inject(AlertToastPresenter);
  private readonly names = inject(NameConfigService);
  private readonly nav = inject(NavController);
  private readonly wayBack = inject(WayBack);
  private readonly transport = inject(TransportService);

  private readonly route = inject(ActivatedRoute);
  /** What the routes of a room say that is about one kind of device. */
  private readonly kind: DeviceKind | undefined = this.route.snapshot.data['kind'];
  /** All that the page's address says. */
  readonly query = signal(this.route.snapshot.queryParamMap);
  readonly device = computed(() => addressedBy(this.query(), this.kind), { equal: isSameDevice });

  /** Empty until they are loaded. */
  readonly relayNames = computed(() => this.session.getSwichName(this.device()));
  readonly deviceNames = computed(() => this.session.getDeviceName(this.device()));
  readonly naming = this.perDevice<Naming>(() => 'not asked');
  /**
   * For what moves at a tap: empty until the controller has told them to this visit. A kept name may be that of
   * another output by now, or of another controller.
   */
  readonly toldNames = computed(() =>
    this.naming() === 'done'
      ? { relays: this.relayNames(), devices: this.deviceNames() }
      : { relays: [], devices: [] },
  );

  private readonly saving = this.perDevice(() => false);
  /** What is changed while the device takes what was saved would be lost. */
  readonly isSaving = this.saving.asReadonly();

  /** What the page is called on the screen. */
  heading = () => '';

  private visit = new AbortController();
  private isShown = false;
  private isAsking = false;
  private opened?: () => void;
  private left?: () => void;
  private changed?: () => void;
  /** The user has tapped or typed in this visit. */
  private hasActed = false;
  /** What it edits is read when earlier changes have ended, and so never out of date. */
  private readsLate = false;
  private readonly awaitsChange = signal(false);
  /** The device is still being told something that an earlier visit began. */
  readonly isChanging = this.awaitsChange.asReadonly();

  constructor() {
    const page: HTMLElement = inject(ElementRef).nativeElement;
    page.addEventListener('ionViewWillEnter', () => this.enter());
    page.addEventListener('ionViewWillLeave', () => this.leave());
    for (const action of ['click', 'input']) {
      page.addEventListener(action, () => (this.hasActed = true));
    }
    inject(DestroyRef).onDestroy(() => this.leave());
    this.route.queryParamMap.pipe(skip(1), takeUntilDestroyed()).subscribe((query) => {
      this.query.set(query);
      if (!this.isShown) return;
      this.leave();
      this.enter();
    });
  }

  /** State that begins anew with another device. It lasts while the page waits beneath another one. */
  perDevice<T>(initial: () => T): WritableSignal<T> {
    return linkedSignal({ source: this.device, computation: () => untracked(initial) });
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
    exchange: (device: Device) => Promise<T>,
    failed: (why: string, failure: unknown) => void = () => undefined,
  ): Promise<{ value: T } | undefined> {
    const visit = this.visit.signal;
    const wasLeft = visit.aborted;
    const matter = this.matter();
    try {
      const value = await exchange(this.device());
      return visit.aborted ? undefined : { value };
    } catch (failure) {
      if (!visit.aborted) failed(failureText(failure), failure);
      else if (!wasLeft && visit.reason === LEFT && !isGivenUp(failure)) {
        const why = changeFailureText(failure, textsOf(texts).notDone);
        void this.message.toastWithSeconds(`${matter}: ${why}`, TELLING_MS);
      }
      return undefined;
    }
  }

  /**
   * The same for a change of several steps: none of them ends with the page, and whoever comes back waits for
   * all of them. `work` is given the device for it, and what may be asked until the page is left.
   */
  change<T>(
    work: (device: Device, questions: Questions) => Promise<T>,
    failed?: (why: string, failure: unknown) => void,
  ): Promise<{ value: T } | undefined> {
    const questions = new Questions(this.message, this.visit.signal);
    return this.send(
      (device) => runChange(device, (reachable) => work(reachable, questions)),
      failed,
    );
  }

  /** The device and the page, in words. */
  private matter(): string {
    const { name, serial } = this.device();
    const zone = serial && `-${serial}${textsOf(common).zone}`;
    return [...new Set([name + zone, this.heading()])].filter(Boolean).join(' ');
  }

  /**
   * Reads what is to be edited and written back. One's own earlier changes must be in it, or the next save
   * would undo them: it waits until they have ended. Not for live pages, where a stop must be possible at once.
   */
  async readToEdit<T>(read: (device: Device) => Promise<T>): Promise<T> {
    const device = this.device();
    const isCurrent = this.moment();
    this.readsLate = true;
    await changesEnded(device);
    if (!isCurrent()) throw 'abort' satisfies TransportErrorText;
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

  /**
   * Saves onto what the device has now. It goes on when the page is left, as long as there is nothing to ask.
   * Gives nothing when nothing was saved, which `failed` is told, and when the visit has ended meanwhile.
   */
  async saveOnto<T>(
    save: Save<T>,
    failed: (why: string, failure: unknown) => void,
  ): Promise<Saved<T> | undefined> {
    if (this.saving()) return undefined;
    const isCurrent = this.moment();
    this.saving.set(true);
    const saved = await this.change(
      (device, questions) => saveOnto(device, save, questions),
      failed,
    );
    if (isCurrent()) this.saving.set(false);
    return saved?.value;
  }

  /** Asks the controller how its relays and devices are called; the kept names serve until it answers. */
  async loadNames(): Promise<void> {
    this.naming.set('under way');
    const loaded = await this.send(
      (device) => this.names.AndLoadNameConfig(device),
      (failure) => this.naming.set({ failure }),
    );
    if (loaded) this.naming.set('done');
  }

  /** Visitors may only look: true, with the text shown, when this user is one. */
  refusesVisitor(header: string, text = ''): boolean {
    const isVisitor = this.session.isVisitor(this.device());
    if (isVisitor) void this.message.mention(header, text);
    return isVisitor;
  }

  back(route = '/house-detail', more: Params = {}): void {
    this.wayBack.to(route, this.address(more));
  }

  /** Opens another page for the same device. */
  forward(route: string, more: Params = {}): void {
    void this.nav.navigateForward(route, { queryParams: this.address(more) });
  }

  /** What is given as `undefined` is left out: in an address it would become a text. */
  protected address(more: Params): Params {
    const all = Object.entries({ ...deviceQueryParams(this.device()), ...more });
    return Object.fromEntries(all.filter(([, value]) => value !== undefined));
  }

  /** Begins the visit anew, also for another try after a failure. */
  open(): void {
    this.visit.abort();
    this.visit = new AbortController();
    this.saving.set(false);
    lastDevice.write(this.device());
    this.hasActed = this.readsLate = false;
    void this.awaitChanges();
    this.opened?.();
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

  private enter(): void {
    this.isShown = true;
    this.open();
  }

  private leave(): void {
    if (!this.isShown) return;
    this.isShown = false;
    this.visit.abort(LEFT);
    this.left?.();
    this.transport.endQueries();
  }
}

/** A page that is opened without a device goes on with the last one. */
export function addressedBy(query: ParamMap, kind?: DeviceKind): Device {
  const device = readDevice(query, kind);
  // On the local network each kind of device has its usual address.
  return device.series || device.address || device.local ? device : lastDevice.read();
}

/** For the `providers` of a page. */
export const DEVICE_PAGE = [
  TransportService,
  ConfigFileQueryService,
  NameConfigService,
  DevicePage,
];
