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
  /** Tells commands apart. A command with the same name as the newest one is not sent while that is under way. */
  readonly name: string;
  /** Reads what the command needs to know from the device, when its turn has come. */
  readonly lookUp?: (device: Device) => Promise<Known>;
  readonly send: (device: Device, known: Known) => Promise<T>;
  /**
   * Sends the command once more, in case an older message arrived after it. Left out where a repeated command would
   * do something twice.
   */
  readonly again?: (device: Device, isDue: () => boolean) => Promise<unknown>;
}

/** What pages of one device have in common. The page's address names the device. */
@Injectable()
export class DevicePage extends Visit<Device> {
  protected readonly session = inject(HouseSession);
  private readonly names = inject(NameConfigService);
  private readonly nav = inject(NavController);
  private readonly wayBack = inject(WayBack);

  private readonly route = inject(ActivatedRoute);
  /** The kind of device that the route is for, where it names one. */
  private readonly kind: DeviceKind | undefined = this.route.snapshot.data['kind'];
  /** The query parameters of the page's address. */
  readonly query = signal(this.route.snapshot.queryParamMap);
  readonly device = computed(() => addressedBy(this.query(), this.kind), { equal: isSameDevice });

  /** The names of the relays and devices as last kept, empty until some are loaded. */
  readonly relayNames = computed(() => this.session.getSwichName(this.device()));
  readonly deviceNames = computed(() => this.session.getDeviceName(this.device()));
  readonly naming = this.perDevice<Naming>(() => 'not asked');
  /**
   * The names for pages that switch outputs at a tap. They are empty until the controller has sent them in this
   * visit, because a kept name may belong to another output by now.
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

  /** Returns state that is reset when the page turns to another device. It lasts while another page lies on top. */
  perDevice<T>(initial: () => T): WritableSignal<T> {
    return linkedSignal({ source: this.device, computation: () => untracked(initial) });
  }

  override open(): void {
    lastDevice.write(this.device());
    super.open();
  }

  /**
   * Sends a command for `object` in its turn, see `CommandOrder`. Resolves to undefined when the command failed
   * (`failed` is called), when it no longer counts, and when the visit has ended meanwhile.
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

  /** Like `command`, for a stop: it is sent at once. */
  async stop<T>(
    object: string,
    send: (device: Device) => Promise<T>,
    failed: (why: string, failure: unknown) => void = () => undefined,
  ): Promise<Accepted<T>> {
    const fail = this.teller(failed);
    const stop = (device: Device) => commandOrderOf(device, object).stop(() => send(device), fail);
    return (await this.change(stop, failed))?.value;
  }

  /** Tells templates which commands for `object` are under way. */
  orderOf(object: string): Pick<CommandOrder, 'isBusy' | 'isStopping' | 'isUnderWay'> {
    return commandOrderOf(this.device(), object);
  }

  /** Names the device, its zone and the page. */
  protected override matter(): string {
    const { name, serial } = this.device();
    const zone = serial && `-${serial}${textsOf(common).zone}`;
    return [...new Set([name + zone, this.heading()])].filter(Boolean).join(' ');
  }

  /**
   * Writes the user's changes into what the device has now. The save goes on when the page is left, unless the user
   * has to be asked something. Resolves to undefined when nothing was saved, and when the visit has ended meanwhile.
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

  /** Asks the controller for the names of its relays and devices. Until it answers, pages show the kept names. */
  async loadNames(): Promise<void> {
    const isCurrent = this.moment();
    // The change that is still under way may be what gives the controller its first names.
    const mayBeNamed = this.hasEarlierChange();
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

  /** Shows the text and returns true when the user is a visitor, who may only look. */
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

  /** Leaves out parameters that are undefined: the address would hold the word "undefined". */
  protected address(more: Params): Params {
    const all = Object.entries({ ...deviceQueryParams(this.device()), ...more });
    return Object.fromEntries(all.filter(([, value]) => value !== undefined));
  }
}

/** Returns the device that the address names, or the last one opened when it names none. */
export function addressedBy(query: ParamMap, kind?: DeviceKind): Device {
  const device = readDevice(query, kind);
  // A local device may be opened without an address: each kind has its usual one.
  return device.series || device.address || device.local ? device : lastDevice.read();
}

/** For the `providers` of a page with a device. */
export const DEVICE_PAGE = [
  TransportService,
  ConfigFileQueryService,
  NameConfigService,
  DevicePage,
  { provide: Visit, useExisting: DevicePage },
];
