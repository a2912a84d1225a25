/*
 * Shows two pages that consist of a header and an empty content area, alike but for selector and
 * heading. The header's back event goes to the NavController, kept protected because a template
 * cannot reach private members.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { PageHeaderComponent } from '@core/ui/page-header.component';

@Component({
  selector: 'app-config',
  imports: [PageHeaderComponent, IonContent],
  template: '<app-page-header heading="config" (back)="nav.back()" /><ion-content />',
})
export class ConfigPage {
  protected readonly nav = inject(NavController);
}

@Component({
  selector: 'app-water-plant',
  imports: [PageHeaderComponent, IonContent],
  template: '<app-page-header heading="waterPlant" (back)="nav.back()" /><ion-content />',
})
export class WaterPlantPage {
  protected readonly nav = inject(NavController);
}
