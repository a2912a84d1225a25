import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TextSection, textsOf } from '../i18n/language';

const section = {
  underWay: ['正在询问设备…', 'Asking the device…'],
} as const satisfies TextSection;

/** Confirms a tap on a device's screen while the device is being asked: the answer may take its time. */
@Component({
  selector: 'app-asking-notice',
  imports: [IonSpinner],
  template: `
    @if (isAsking()) {
      <p role="status">
        <ion-spinner name="dots" aria-hidden="true" />
        {{ uis.underWay }}
      </p>
    }
  `,
  styles: `
    :host {
      inset: auto 0 var(--app-space-l);
    }
    p {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
      width: fit-content;
      margin: 0 auto;
      padding: var(--app-space-s) var(--app-space-m);
      background: var(--app-raised);
    }
  `,
})
export class AskingNoticeComponent {
  readonly isAsking = input.required<boolean>();
  protected readonly uis = textsOf(section);
}
