/*
 * Shows a heading above empty content; the header's back event is its one action and goes straight
 * to Ionic's navigation.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { PageHeaderComponent } from '@core/ui/page-header.component';

/** The energy station has no settings yet. */
@Component({
  selector: 'app-energy-station',
  imports: [IonContent, PageHeaderComponent],
  template: `
    <app-page-header heading="能源站管理" (back)="nav.back()" />
    <ion-content />
  `,
})
export class EnergyStationPage {
  /**
   * Protected rather than private, because the template calls it.
   */
  protected readonly nav = inject(NavController);
}
