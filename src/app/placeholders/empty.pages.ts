/*
 * Draws pages without content of their own: one is blank, the others have a header with a fixed
 * heading above an empty content area. Their templates answer the header's back event with
 * `nav.back()` from Ionic's `NavController`. They share no state, and the route modules that
 * import them choose the paths.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { PageHeaderComponent } from '@core/ui/page-header.component';

@Component({
  selector: 'app-show',
  imports: [IonContent],
  template: '<ion-content><div></div></ion-content>',
})
export class ShowPage {}

@Component({
  selector: 'app-top',
  imports: [PageHeaderComponent, IonContent],
  template: '<app-page-header heading="top" (back)="nav.back()" /><ion-content />',
})
export class TopPage {
  protected readonly nav = inject(NavController);
}

@Component({
  selector: 'app-left',
  imports: [PageHeaderComponent, IonContent],
  template: '<app-page-header heading="left" (back)="nav.back()" /><ion-content />',
})
export class LeftPage {
  protected readonly nav = inject(NavController);
}

@Component({
  selector: 'app-joint',
  imports: [PageHeaderComponent, IonContent],
  template: '<app-page-header heading="joint" (back)="nav.back()" /><ion-content />',
})
export class JointPage {
  protected readonly nav = inject(NavController);
}
