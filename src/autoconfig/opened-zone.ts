import { Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { DeviceQuery, deviceQueryParams, readDeviceQuery } from '@core/session/device-query';
import { HUB_ROUTES } from './hub-routes';
import { ConfigStore } from './store/config-store';

/**
 * The zone that a configuration page was opened for: its configuration is the current one whenever the
 * page is entered. A page lists this among its own providers.
 */
@Injectable()
export class OpenedZone {
  private readonly store = inject(ConfigStore);
  private readonly nav = inject(NavController);
  private readonly query = signal(readDeviceQuery(inject(ActivatedRoute).snapshot.queryParamMap));

  readonly device = this.query.asReadonly();
  readonly hub = HUB_ROUTES[this.store.edition];

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((params) => this.activate(readDeviceQuery(params)));
  }

  /** Back to the page that sends the configuration. */
  returnToHub(): Promise<boolean> {
    return this.nav.navigateBack(this.hub, { queryParams: deviceQueryParams(this.device()) });
  }

  private activate(device: DeviceQuery): void {
    this.query.set(device);
    try {
      this.store.activate(device);
    } catch {
      // The store then holds nothing and refuses every edit with a reason of its own.
    }
  }
}
