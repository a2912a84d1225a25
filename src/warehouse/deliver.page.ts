import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TextSection, textsOf } from '@core/i18n/language';
import { PageHeaderComponent } from '@core/ui/page-header.component';

const deliver = { title: ['配件出库', 'Parts out'] } as const satisfies TextSection;

/** Stock is given out from the stock list; old links lead here. */
@Component({
  selector: 'app-deliver',
  imports: [IonContent, PageHeaderComponent],
  template: '<app-page-header [heading]="uis.title" [showBack]="false" /><ion-content />',
})
export class DeliverPage {
  protected readonly uis = textsOf(deliver);
}
