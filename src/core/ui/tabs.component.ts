import { Component, input, model } from '@angular/core';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { Choice } from './choice.component';

/**
 * Tabs above the fields that they show. Swiping over the tabs is switched off: the mark would follow the
 * finger, while the fields change only when it is lifted.
 */
@Component({
  selector: 'app-tabs',
  imports: [IonSegment, IonSegmentButton],
  template: `
    <ion-segment
      [attr.aria-label]="label() || null"
      [swipeGesture]="false"
      [value]="open()"
      (ionChange)="show($event.detail.value)"
    >
      @for (tab of tabs(); track tab.value) {
        <ion-segment-button [value]="tab.value">{{ tab.text }}</ion-segment-button>
      }
    </ion-segment>
  `,
  styles: ':host { display: block; }',
})
export class TabsComponent<T extends string> {
  readonly label = input('');
  readonly tabs = input.required<readonly Choice<T>[]>();
  readonly open = model.required<T>();

  protected show(value: unknown): void {
    const tab = this.tabs().find((one) => one.value === value);
    if (tab) this.open.set(tab.value);
  }
}
