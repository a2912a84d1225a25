/*
 * Shows a fixed heading and sentence under the common page header. It takes no inputs and reads
 * nothing from the route, so it can stand at any path; its one action is the way back.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TextSection, textsOf } from '../i18n/language';
import { PageHeaderComponent } from './page-header.component';

const section = {
  heading: ['准备中', 'In preparation'],
  text: ['此页面正在准备中。', 'This page is in preparation.'],
} as const satisfies TextSection;

/** Stands in for a page that is still to come. */
@Component({
  selector: 'app-in-preparation',
  imports: [IonContent, PageHeaderComponent],
  template: `
    <app-page-header [heading]="uis.heading" (back)="nav.back()" />
    <ion-content class="ion-padding">
      <p>{{ uis.text }}</p>
    </ion-content>
  `,
  styles: `
    p {
      padding: var(--app-space-m);
      text-align: center;
    }
  `,
})
export class InPreparationPage {
  /**
   * Not private, because the template calls `back()` on it directly when the header emits.
   */
  protected readonly nav = inject(NavController);
  protected readonly uis = textsOf(section);
}
