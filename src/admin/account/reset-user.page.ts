import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeaderComponent } from '@core/ui/page-header.component';

/** Kept for links that lead here; passwords are reset on the page of the users. */
@Component({
  selector: 'app-reset-user',
  imports: [IonContent, PageHeaderComponent],
  template: `
    <app-page-header heading="ResetUser" [showBack]="false" />
    <ion-content />
  `,
})
export class ResetUserPage {}
