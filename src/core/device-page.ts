import {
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
import { Accepted, CommandOrder, commandOrderOf } from './command-order';
import { Device, DeviceKind, deviceQueryParams, isSameDevice, readDevice } from './device';
import { common } from './i18n/common';
import { textsOf } from './i18n/language';
import { Save, Saved, saveOnto } from './save-onto';
import { ConfigFileQueryService } from './services/config-files';
import { NameConfigService } from './services/name-config';
import { HouseSession } from './session/house-session';
import { lastDevice } from './session/last-device';
import { changesEnded } from './transport/changes';
import { TransportService } from './transport/transport.service';
import { Visit } from './visit';
import { WayBack } from './way-back';

/** How far a page is with asking the controller how its outputs are called. */
type Naming = 'not asked' | 'under way' | 'done' | { failure: string };

/** A command for one object of a device, such as one of its tasks. */
interface Command<T, Known> {
  /** Other values make another command: it is sent, too. */
  readonly name: string;
  /** What has to be found out first, when its turn has come. */
  readonly lookUp?: (device: Device) => Promise<Known>;
  readonly send: (device: Device, known: Known) => Promise<T>;
  /** Tells it once more, where something older may have come in after it. Not for what would happen twice. */
  readonly again?: (device: Device, isDue: () => boolean) => Promise<unknown>;
}

/** What pages of one device do alike. It is the one that the page's address names. */
@Injectable()
export class DevicePage extends Visit<Device> {
  protected readonly session = inject(HouseSession);
  private readonly names = inject(NameConfigService);
  private readonly nav = inject(NavController);
  private readonly wayBack = inject(WayBack);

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

  constructor() {
    super();
    this.route.queryParamMap.pipe(skip(1), takeUntilDestroyed()).subscribe((query) => {
      this.query.set(query);
      if (this.isShown) this.open();
    });
  }

  /** State that begins anew with another device. It lasts while the page waits beneath another one. */
  perDevice<T>(initial: () => T): WritableSignal<T> {
    return linkedSignal({ source: this.device, computation: () => untracked(initial) });
  }

  override open(): void {
    lastDevice.write(this.device());
    super.open();
  }

  /**
   * Commands `object` in its turn, see `CommandOrder`. Gives nothing when it failed, which `failed` is told,
   * when it no longer counts, and when the visit has ended meanwhile.
   */
  async command<T, Known = void>(
    object: string,
    { name, lookUp, send, again }: Command<T, Known>,
    failed: (why: string, failure: unknown) => void = () => undefined,
  ): Promise<Accepted<T>> {
    const fail = this.teller(failed);
    const answer = await this.change(
      (device) =>
        commandOrderOf(device, object).start<T, Known>(
          name,
          (known) => send(device, known),
          lookUp && (() => lookUp(device)),
          again && ((isDue) => again(device, isDue)),
          fail,
        ),
      failed,
    );
    return answer?.value;
  }

  /** The same for a stop, which waits for nothing. */
  async stop<T>(
    object: string,
    send: (device: Device) => Promise<T>,
    failed: (why: string, failure: unknown) => void = () => undefined,
  ): Promise<Accepted<T>> {
    const fail = this.teller(failed);
    const stop = (device: Device) => commandOrderOf(device, object).stop(() => send(device), fail);
    return (await this.change(stop, failed))?.value;
  }

  /** What is under way for `object`, for templates. */
  orderOf(object: string): Pick<CommandOrder, 'isBusy' | 'isStopping' | 'isUnderWay'> {
    return commandOrderOf(this.device(), object);
  }

  /** The device and the page, in words. */
  protected override matter(): string {
    const { name, serial } = this.device();
    const zone = serial && `-${serial}${textsOf(common).zone}`;
    return [...new Set([name + zone, this.heading()])].filter(Boolean).join(' ');
  }

  /**
   * Saves onto what the device has now. It goes on when the page is left, as long as there is nothing to ask.
   * Gives nothing when nothing was saved, which `failed` is told, and when the visit has ended meanwhile.
   */
  async saveOnto<T>(
    save: Save<T>,
    failed: (why: string, failure: unknown) => void,
  ): Promise<Saved<T> | undefined> {
    const saved = await this.submit(
      (device, questions) => saveOnto(device, save, questions),
      failed,
    );
    return saved?.value;
  }

  /** Asks the controller how its relays and devices are called; the kept names serve until it answers. */
  async loadNames(): Promise<void> {
    const isCurrent = this.moment();
    // Its first names may be what is still on its way.
    const mayBeNamed = this.isChanging();
    this.naming.set('under way');
    const loaded = await this.send(
      (device) => this.names.AndLoadNameConfig(device),
      (failure) => mayBeNamed || this.naming.set({ failure }),
    );
    if (loaded) this.naming.set('done');
    if (loaded || !mayBeNamed || !isCurrent()) return;
    await changesEnded(this.device());
    if (isCurrent()) await this.loadNames();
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
  { provide: Visit, useExisting: DevicePage },
];
