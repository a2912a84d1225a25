import { Injectable, WritableSignal, inject, linkedSignal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { ConfigFileQueryService } from './services/config-files';
import { NameConfigService } from './services/name-config';
import {
  DeviceQuery,
  deviceQueryParams,
  readDeviceQuery,
  selectedDevice,
  turnTo,
} from './session/device-query';
import { HouseSession } from './session/house-session';
import { TransportService } from './transport/transport.service';
import { AlertToastPresenter } from './ui/alert-toast-presenter';

/**
 * What pages of one device do alike. The device is the one that the page's address names. A page calls
 * `enter` as it comes on screen; one that asks the device then also calls `leave` as it goes.
 */
@Injectable()
export class DevicePage {
  protected readonly session = inject(HouseSession);
  protected readonly message = inject(AlertToastPresenter);
  private readonly names = inject(NameConfigService);
  private readonly nav = inject(NavController);

  private readonly addressed = signal(
    readDeviceQuery(inject(ActivatedRoute).snapshot.queryParamMap),
  );
  /** Another object each time the page is opened or returned to: late replies are told by it. */
  readonly device = this.addressed.asReadonly();

  private shown = false;
  private work?: () => void;

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.addressed.set(readDeviceQuery(query));
        if (this.shown) this.open();
      });
  }

  get isShown(): boolean {
    return this.shown;
  }

  /** State that begins anew when the page is opened with a device. */
  perDevice<T>(initial: () => T): WritableSignal<T> {
    return linkedSignal({ source: this.device, computation: () => untracked(initial) });
  }

  /** The page's own part of opening a device, such as reading its state. */
  whenOpened(work: () => void): void {
    this.work = work;
  }

  enter(): void {
    this.shown = true;
    this.open();
  }

  leave(): void {
    this.shown = false;
  }

  /** Also for another try after a failure. */
  open(): void {
    this.select(this.device());
    this.work?.();
  }

  /** Brings the controller's names into the session. Without them a page still works. */
  loadNames(): void {
    this.names.AndLoadNameConfig().catch(() => undefined);
  }

  /** Visitors may only look: true, with the text shown, when this user is one. */
  refusesVisitor(text: string): boolean {
    const isVisitor = this.session.isVisitor(this.device().series);
    if (isVisitor) void this.message.mention(text, '');
    return isVisitor;
  }

  back(route = '/house-detail'): void {
    void this.nav.navigateBack(route, { queryParams: deviceQueryParams(this.device()) });
  }

  /** Opens another page for the same device. */
  forward(route: string, changes: Partial<DeviceQuery> = {}): void {
    const queryParams = deviceQueryParams({ ...this.device(), ...changes });
    void this.nav.navigateForward(route, { queryParams });
  }

  /** Other pages, tabs and frames may have turned to another device meanwhile. */
  protected select(device: DeviceQuery): void {
    turnTo(device);
    this.session.setDevseSsion(device);
    selectedDevice.write(device);
  }
}

/** For the `providers` of a page. */
export const DEVICE_PAGE = [
  TransportService,
  ConfigFileQueryService,
  NameConfigService,
  DevicePage,
];
