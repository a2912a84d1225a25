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
import { delay } from './delay';
import { Device, DeviceKind, deviceQueryParams, isSameDevice, readDevice } from './device';
import { common } from './i18n/common';
import { TextSection, textsOf } from './i18n/language';
import { ConfigFileQueryService } from './services/config-files';
import { NameConfigService } from './services/name-config';
import { HouseSession } from './session/house-session';
import { lastDevice } from './session/last-device';
import { changesUnderWay } from './transport/changes';
import { TransportService } from './transport/transport.service';
import { AlertToastPresenter, failureText } from './ui/alert-toast-presenter';

const texts = {
  notSent: [
    '提交前已离开页面，配置没有保存到设备',
    'The page was left before the configuration was sent: nothing is saved',
  ],
} as const satisfies TextSection;

/** How far a page is with asking the controller how its outputs are called. */
export type Naming = 'not asked' | 'under way' | 'done' | { failure: string };

/**
 * What pages of one device do alike. The device is the one that the page's address names, and a visit
 * lasts while the page shows it: what is still under way when the visit ends changes nothing any more.
 */
@Injectable()
export class DevicePage {
  protected readonly session = inject(HouseSession);
  protected readonly message = inject(AlertToastPresenter);
  private readonly names = inject(NameConfigService);
  protected readonly nav = inject(NavController);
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

  private readonly saving = this.perDevice(() => false);
  /** What is changed while the device takes what was saved would be lost. */
  readonly isSaving = this.saving.asReadonly();

  private visit = new AbortController();
  private isShown = false;
  private isAsking = false;
  private opened?: () => void;
  private left?: () => void;
  private changed?: () => void;
  /** The user has tapped or typed in this visit. */
  private hasActed = false;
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
   */
  async send<T>(
    exchange: (device: Device) => Promise<T>,
    failed: (why: string, failure: unknown) => void = () => undefined,
  ): Promise<{ value: T } | undefined> {
    const isCurrent = this.moment();
    try {
      const value = await exchange(this.device());
      return isCurrent() ? { value } : undefined;
    } catch (failure) {
      if (isCurrent()) failed(failureText(failure), failure);
      return undefined;
    }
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

  /** Asks whose version stays, see `AlertToastPresenter`. It closes with the visit. */
  async askWhoseStays(event: string): Promise<'mine' | 'theirs' | undefined> {
    if (this.isAsking) return undefined;
    this.isAsking = true;
    try {
      return await this.message.askWhoseStays(event, this.visit.signal);
    } finally {
      this.isAsking = false;
    }
  }

  /**
   * Saves onto what the device has now: `prepare` reads that and says whether to go on, `write` sends. Who
   * leaves the page before then is told that nothing was sent: it would be taken for saved.
   */
  async saveOnto(prepare: () => Promise<boolean>, write: () => Promise<void>): Promise<void> {
    if (this.saving()) return;
    const device = this.device();
    const isCurrent = this.moment();
    this.saving.set(true);
    try {
      const mayWrite = await prepare();
      if (!isCurrent()) this.tellNotSent(device);
      else if (mayWrite) await write();
    } finally {
      if (isCurrent()) this.saving.set(false);
    }
  }

  tellNotSent(device: Device): void {
    const zone = device.serial && `-${device.serial}${textsOf(common).zone}`;
    void this.message.toast(`${device.name}${zone}: ${textsOf(texts).notSent}`);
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
    // The browser's own way back shall not open again what was left here.
    void this.nav.navigateBack(route, { queryParams: this.address(more), replaceUrl: true });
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
    this.hasActed = false;
    void this.awaitChanges();
    this.opened?.();
  }

  private async awaitChanges(): Promise<void> {
    const device = this.device();
    const isCurrent = this.moment();
    let changes = changesUnderWay(device);
    this.awaitsChange.set(!!changes);
    if (!changes) return;
    while (changes) {
      await changes;
      // One may lead to the next.
      await delay(0);
      if (!isCurrent()) return;
      changes = changesUnderWay(device);
    }
    this.awaitsChange.set(false);
    if (this.changed) this.changed();
    else if (!this.hasActed) this.open();
  }

  private enter(): void {
    this.isShown = true;
    this.open();
  }

  private leave(): void {
    if (!this.isShown) return;
    this.isShown = false;
    this.visit.abort();
    this.left?.();
    this.transport.endQuestions();
  }
}

/** A page that is opened without a device goes on with the last one. */
export function addressedBy(query: ParamMap, kind?: DeviceKind): Device {
  const device = readDevice(query, kind);
  return device.series || device.address ? device : lastDevice.read();
}

/** For the `providers` of a page. */
export const DEVICE_PAGE = [
  TransportService,
  ConfigFileQueryService,
  NameConfigService,
  DevicePage,
];
