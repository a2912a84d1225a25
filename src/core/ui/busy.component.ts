import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/**
 * A spinner over the page's content, with a text that says what the page is waiting for. An empty text hides
 * the component.
 *
 * The component is hidden rather than removed: under a resting mouse the browser would keep its slot in an
 * ion-content, and with it the whole page, in memory for good.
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
