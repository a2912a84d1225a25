import { Injectable, inject } from '@angular/core';
import { Params } from '@angular/router';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { failureText } from '@core/failure';
import { HUB_ROUTES } from './hub-routes';
import { ConfigDraft, ConfigStore } from './store/config-store';

const texts = {
  failed: ['配置保存失败', 'The configuration was not saved'],
  otherDevice: ['当前配置属于另一台设备', 'The configuration at hand is that of another device'],
} as const satisfies TextSection;

/**
 * The visit of a page that edits a controller's configuration. The hub, which stands beneath the page, reads
 * the configuration and submits it.
 */
@Injectable()
export class ConfigPage extends DevicePage {
  private readonly store = inject(ConfigStore);
  private readonly hub = `/${HUB_ROUTES[this.store.edition]}`;

  override open(): void {
    try {
      this.store.activate(this.device());
    } catch (failure) {
      void this.message.toast(failureText(failure));
    }
    super.open();
    void this.loadNames();
  }

  /**
   * Changes the configuration, completely or not at all. Returns false when that failed, after telling the user
   * why.
   */
  save(change: (draft: ConfigDraft) => void, failed = textsOf(texts).failed): boolean {
    try {
      if (!this.store.isOf(this.device())) throw new Error(textsOf(texts).otherDevice);
      this.store.edit(change);
      return true;
    } catch (failure) {
      void this.message.mention(failed, failureText(failure));
      return false;
    }
  }

  /** Goes back to the hub, or to the page of the same edition that this one was opened from. */
  override back(path = '', more: Params = {}): void {
    super.back(path ? `${this.hub}/${path}` : this.hub, more);
  }

  /** Opens another configuration page of the same edition and device. */
  override forward(path: string, more: Params = {}): void {
    super.forward(`${this.hub}/${path}`, more);
  }
}

/** For the `providers` of a configuration page. */
export const CONFIG_PAGE = [
  DEVICE_PAGE,
  ConfigPage,
  { provide: DevicePage, useExisting: ConfigPage },
];
