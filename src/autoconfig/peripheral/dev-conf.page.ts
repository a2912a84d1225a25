import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';

interface Entry {
  text: string;
  /** Absent while the device has no settings. */
  path?: string;
}

const AIR_CONDITION: Entry = { text: '空调设置', path: 'air-condition-config' };
const PLANT_FACTORY: Entry = { text: '植物工厂设置', path: 'plant-factory-config' };

const ENTRIES: Record<ConfigStore['edition'], readonly Entry[]> = {
  standard: [AIR_CONDITION, { text: '加温设备' }, PLANT_FACTORY],
  pro: [AIR_CONDITION, PLANT_FACTORY],
};

/** Opens the settings of devices that are attached to the controller. */
@Component({
  selector: 'app-dev-conf',
  imports: [IonContent, IonButton, PageHeaderComponent],
  template: `
    <app-page-header heading="设备管理" (back)="page.back()" />
    <ion-content>
      <div class="page">
        @for (entry of entries; track entry.text) {
          <ion-button
            fill="outline"
            [disabled]="!entry.path"
            (click)="entry.path && page.forward(entry.path)"
          >
            {{ entry.text }}
          </ion-button>
        }
      </div>
    </ion-content>
  `,
  styles: `
    .page {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: var(--app-space-s);
      max-width: var(--app-form-width);
      margin: 0 auto;
      padding: var(--app-space-m);
    }
    ion-button {
      min-height: var(--app-touch-large);
      margin: 0;
      font-size: var(--app-font);
    }
  `,
  providers: [CONFIG_PAGE],
})
export class DevConfPage {
  protected readonly page = inject(ConfigPage);
  protected readonly entries = ENTRIES[inject(ConfigStore).edition];
}
