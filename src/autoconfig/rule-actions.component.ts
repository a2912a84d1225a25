import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';

/** What can be done with the rule in the form, at the foot of the page and always within reach. */
@Component({
  selector: 'app-rule-actions',
  imports: [IonButton, IonFooter],
  template: `
    <ion-footer>
      <div>
        <ion-button (click)="add.emit()">{{ addText() }}</ion-button>
        <ion-button fill="outline" (click)="modify.emit()">{{ modifyText() }}</ion-button>
        <ion-button fill="outline" color="danger" (click)="delete.emit()">{{
          deleteText()
        }}</ion-button>
      </div>
    </ion-footer>
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: var(--app-space-s);
      max-width: var(--app-form-width);
      margin: 0 auto;
      padding: var(--app-space-s) var(--app-space-m);
    }
  `,
})
export class RuleActionsComponent {
  readonly addText = input.required<string>();
  readonly modifyText = input.required<string>();
  readonly deleteText = input.required<string>();
  readonly add = output();
  readonly modify = output();
  readonly delete = output();
}
