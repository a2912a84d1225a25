/*
 * Offers one button for each kind of attached device that the store's edition knows. The edition
 * picks a fixed list from ENTRIES once, when the page is created, and the template draws it. A
 * click hands the entry's path to ConfigPage, which also handles the way back.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';

interface Entry {
  text: string;
  /** Absent while the device has no settings. */
  path?: string;
}

/**
 * Shared by both editions, so a changed path or label applies to both.
 */
const AIR_CONDITION: Entry = { text: '空调设置', path: 'air-condition-config' };
const PLANT_FACTORY: Entry = { text: '植物工厂设置', path: 'plant-factory-config' };

/**
 * Keyed by edition, so a new edition does not compile until it has a list. The heating entry has
 * no path: standard shows its button disabled, pro leaves it out.
 */
const ENTRIES: Record<ConfigStore['edition'], readonly Entry[]> = {
  standard: [AIR_CONDITION, { text: '加温设备' }, PLANT_FACTORY],
  pro: [AIR_CONDITION, PLANT_FACTORY],
};

/** Opens the settings of devices that are attached to the controller. */
@Component({
  selector: 'app-dev-conf',
  imports: [IonContent, PageHeaderComponent],
  template: `
    <app-page-header heading="设备管理" (back)="page.back()" />
    <ion-content>
      <div class="page">
        <nav>
          @for (entry of entries; track entry.text) {
            <button
              type="button"
              [disabled]="!entry.path"
              (click)="entry.path && page.forward(entry.path)"
            >
              {{ entry.text }}
            </button>
          }
        </nav>
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  providers: [CONFIG_PAGE],
})
export class DevConfPage {
  protected readonly page = inject(ConfigPage);
  /**
   * Texts must differ within a list, because the template tracks its buttons by them.
   */
  protected readonly entries = ENTRIES[inject(ConfigStore).edition];
}
