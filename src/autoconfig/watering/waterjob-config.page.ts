import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { textsOf } from '@core/i18n/language';
import { BusyComponent } from '@core/ui/busy.component';
import { deviceWork } from '@core/ui/device-work.texts';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { SoilWateringComponent } from './soil-watering.component';
import { TimedWateringComponent } from './timed-watering.component';
import { watering } from './waterjob-config.texts';

/** When a zone's valves water: by the soil's humidity, or at set times. */
@Component({
  selector: 'app-waterjob-config',
  imports: [
    IonContent,
    IonSegment,
    IonSegmentButton,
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
        <ion-segment [value]="tab()">
          <ion-segment-button value="humidity" (click)="tab.set('humidity')">
            {{ uis.humidity }}
          </ion-segment-button>
          <ion-segment-button value="time" (click)="tab.set('time')">
            {{ uis.time }}
          </ion-segment-button>
        </ion-segment>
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
    ion-segment {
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
  protected readonly tab = this.page.perDevice<'humidity' | 'time'>(() => 'humidity');
}
