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
import { ActivatedRoute } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { ConfigFileQueryService } from '@core/services/config-files';
import { NameConfigService } from '@core/services/name-config';
import { DeviceQuery, deviceQueryParams, readDeviceQuery } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { HUB_ROUTES } from './hub-routes';
import { ConfigDraft, ConfigStore } from './store/config-store';

/** What all configuration pages do alike: open their device, save a change, go back to the hub. */
@Injectable()
export class ConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly session = inject(HouseSession);
  private readonly names = inject(NameConfigService);
  private readonly message = inject(AlertToastPresenter);
  private readonly nav = inject(NavController);

  private readonly device = signal<DeviceQuery | undefined>(undefined);

  /** Empty until they are loaded. */
  readonly deviceNames = computed(() => this.session.getDeviceName());

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => this.open(readDeviceQuery(query)));
  }

  /** A page's own state that begins anew when the page gets another device. */
  perDevice<T>(initial: () => T): WritableSignal<T> {
    return linkedSignal({ source: this.device, computation: () => untracked(initial) });
  }

  /** Pages call it each time they are entered: another one may have opened its own device meanwhile. */
  enter(): void {
    const device = this.device();
    if (device) this.activate(device);
  }

  /** Runs the change whole, or not at all: then it shows why and gives false. */
  save(change: (draft: ConfigDraft) => void): boolean {
    try {
      this.store.edit(change);
      return true;
    } catch (failure) {
      void this.message.mention('配置保存失败', failureText(failure));
      return false;
    }
  }

  back(): void {
    void this.nav.navigateBack(HUB_ROUTES[this.store.edition], this.extras());
  }

  /** Opens another configuration page of the same edition and device. */
  forward(path: string): void {
    void this.nav.navigateForward(`${HUB_ROUTES[this.store.edition]}/${path}`, this.extras());
  }

  private extras() {
    const device = this.device();
    return { queryParams: device && deviceQueryParams(device) };
  }

  private open(device: DeviceQuery): void {
    this.activate(device);
    this.device.set(device);
    // Without its names a page still works.
    if (this.deviceNames().length === 0) this.names.AndLoadNameConfig().catch(() => undefined);
  }

  private activate(device: DeviceQuery): void {
    try {
      this.store.activate(device);
    } catch (failure) {
      void this.message.toast(failureText(failure));
    }
  }
}

/** For the `providers` of a configuration page. */
export const CONFIG_PAGE = [
  TransportService,
  ConfigFileQueryService,
  NameConfigService,
  ConfigPage,
];
