import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/**
 * What a page has to wait for, over its content; nothing while the text is empty. It is hidden, not
 * removed: under a resting mouse the browser would keep its slot in an ion-content, and with it the whole
 * page, for good.
 */
@Component({
  selector: 'app-busy',
  imports: [IonSpinner],
  template: `
    <ion-spinner aria-hidden="true" />
    {{ text() }}
  `,
  host: {
    class: 'app-busy',
    role: 'status',
    '[attr.aria-label]': 'text()',
    '[hidden]': '!text()',
  },
})
export class BusyComponent {
  readonly text = input.required<string>();
}
