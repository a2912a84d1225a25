import { Injectable, computed, inject } from '@angular/core';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { DeviceQuery } from '@core/session/device-query';
import { failureText } from '@core/ui/alert-toast-presenter';
import { HUB_ROUTES } from './hub-routes';
import { ConfigDraft, ConfigStore } from './store/config-store';

/** A device's page that edits its configuration, above the hub that read it. */
@Injectable()
export class ConfigPage extends DevicePage {
  private readonly store = inject(ConfigStore);

  /** Empty until they are loaded. */
  readonly deviceNames = computed(() => this.session.getDeviceName());

  override open(): void {
    super.open();
    this.loadNames();
  }

  /** Runs the change whole, or not at all: then it shows why and gives false. */
  save(change: (draft: ConfigDraft) => void, failed = '配置保存失败'): boolean {
    try {
      this.store.edit(change);
      return true;
    } catch (failure) {
      void this.message.mention(failed, failureText(failure));
      return false;
    }
  }

  override back(): void {
    super.back(HUB_ROUTES[this.store.edition]);
  }

  /** Opens another configuration page of the same edition and device. */
  override forward(path: string): void {
    super.forward(`${HUB_ROUTES[this.store.edition]}/${path}`);
  }

  protected override select(device: DeviceQuery): void {
    try {
      this.store.activate(device);
    } catch (failure) {
      void this.message.toast(failureText(failure));
    }
  }
}

/** For the `providers` of a configuration page. */
export const CONFIG_PAGE = [DEVICE_PAGE, ConfigPage];
