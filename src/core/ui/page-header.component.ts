import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { IconComponent } from './icon.component';

/** The bar at the top of a page; what the page adds stands at its end. */
@Component({
  selector: 'app-page-header',
  imports: [IonHeader, IonToolbar, IonButtons, IonButton, IonTitle, IconComponent],
  template: `
    <ion-header>
      <ion-toolbar>
        @if (showBack()) {
          <ion-buttons slot="start">
            <ion-button (click)="back.emit()" aria-label="返回 / Back">
              <app-icon name="back" />
            </ion-button>
          </ion-buttons>
        }
        @if (heading()) {
          <ion-title>{{ heading() }}</ion-title>
        }
        <ion-buttons slot="end"><ng-content /></ion-buttons>
      </ion-toolbar>
    </ion-header>
  `,
  styles: `
    :host {
      display: block;
      z-index: 10;
    }
  `,
})
export class PageHeaderComponent {
  readonly heading = input.required<string>();
  readonly showBack = input(true);
  readonly back = output();
}
