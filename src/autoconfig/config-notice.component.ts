/*
 * Warns, as long as the store has no configuration loaded, that the settings of the device are not
 * shown. Once one is loaded, the host element is empty and hidden by its style, so it takes no
 * room on the page.
 */
import { Component, inject } from '@angular/core';
import { TextSection, textsOf } from '@core/i18n/language';
import { ConfigStore } from './store/config-store';

const texts = {
  notRead: [
    '尚未读取该设备的配置，这里没有显示设备上的设置。请返回自动控制页面重新读取',
    'The configuration of this device was not read: its settings are not shown here. Go back and read it again',
  ],
} as const satisfies TextSection;

/** An empty list would say that the controller has no rules. */
@Component({
  selector: 'app-config-notice',
  template: `
    @if (!store.isLoaded()) {
      <p role="alert">{{ uis.notRead }}</p>
    }
  `,
  styles: `
    :host:empty {
      display: none;
    }
    p {
      margin: 0;
      color: var(--app-trouble);
    }
  `,
})
export class ConfigNoticeComponent {
  protected readonly store = inject(ConfigStore);
  protected readonly uis = textsOf(texts);
}
