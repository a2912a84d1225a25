/*
 * Shows watering by soil humidity and by time as two tabs of one page. Both parts stay in the
 * template and are merely hidden, so entries survive a change of tab. For the same reason the
 * template can read isBusy of the timed part whichever tab is open, and covers the page while an
 * exchange runs.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { textsOf } from '@core/i18n/language';
import { BusyComponent } from '@core/ui/busy.component';
import { deviceWork } from '@core/ui/device-work.texts';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { SoilWateringComponent } from './soil-watering.component';
import { TimedWateringComponent } from './timed-watering.component';
import { watering } from './waterjob-config.texts';

/** When a zone's valves water: by the soil's humidity, or at set times. */
@Component({
  selector: 'app-waterjob-config',
  imports: [
    IonContent,
    TabsComponent,
    BusyComponent,
    NamingNoticeComponent,
    PageHeaderComponent,
    SoilWateringComponent,
    TimedWateringComponent,
  ],
  providers: [CONFIG_PAGE],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back()" />
    <ion-content>
      <div class="page">
        <app-tabs [tabs]="tabs" [(open)]="tab" />
        <app-naming-notice />
        <app-soil-watering [hidden]="tab() !== 'humidity'" />
        <app-timed-watering #timed [hidden]="tab() !== 'time'" />
      </div>
      <app-busy slot="fixed" [text]="timed.isBusy() ? work.underWay : ''" />
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    /* Stays within reach above the long form of a job. */
    app-tabs {
      position: sticky;
      z-index: 1;
      top: 0;
      background: var(--app-ground);
    }
  `,
})
export class WaterjobConfigPage {
  protected readonly page = inject(ConfigPage);
  protected readonly uis = textsOf(watering);
  protected readonly work = textsOf(deviceWork);
  /**
   * The values must match those that the template compares with tab(). `as const` keeps them as
   * literal types, so that the tabs can be bound to a signal that takes just these two.
   */
  protected readonly tabs = [
    { value: 'humidity', text: this.uis.humidity },
    { value: 'time', text: this.uis.time },
  ] as const;
  /**
   * Starts on humidity. The timed part exists from the start as well, but hidden.
   */
  protected readonly tab = this.page.perDevice<'humidity' | 'time'>(() => 'humidity');
}
