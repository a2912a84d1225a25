import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { deviceQueryParams } from '@core/session/device-query';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { OpenedZone } from '../opened-zone';
import { ConfigStore } from '../store/config-store';

interface Entry {
  text: string;
  /** Absent while the device has no settings. */
  page?: string;
}

const AIR_CONDITION: Entry = { text: '空调设置', page: 'air-condition-config' };
const PLANT_FACTORY: Entry = { text: '植物工厂设置', page: 'plant-factory-config' };

const ENTRIES: Record<ConfigStore['edition'], readonly Entry[]> = {
  standard: [AIR_CONDITION, { text: '加温设备' }, PLANT_FACTORY],
  pro: [AIR_CONDITION, PLANT_FACTORY],
};

/** Opens the settings of devices that are attached to the controller. */
@Component({
  selector: 'app-dev-conf',
  imports: [IonContent, IonButton, PageHeaderComponent],
  template: `
    <app-page-header heading="设备管理" (back)="zone.returnToHub()" />
    <ion-content>
      <div class="page">
        @for (entry of entries; track entry.text) {
          <ion-button fill="outline" [disabled]="!entry.page" (click)="open(entry)">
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
    }
  `,
  providers: [OpenedZone],
})
export class DevConfPage {
  protected readonly zone = inject(OpenedZone);
  private readonly nav = inject(NavController);

  protected readonly entries = ENTRIES[inject(ConfigStore).edition];

  protected open({ page }: Entry): void {
    const queryParams = deviceQueryParams(this.zone.device());
    void this.nav.navigateForward(`${this.zone.hub}/${page}`, { queryParams });
  }
}
