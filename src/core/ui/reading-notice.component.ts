/*
 * Turns a reading state into what the user sees: a spinner with a line of text while the reading
 * is under way, the failure with a button after it, and nothing once it is done. The button only
 * emits `again`; the parent has to start the new reading and pass its state in through `reading`.
 */
import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { textsOf } from '../i18n/language';
import { deviceWork } from './device-work.texts';
import { ReadingState } from '../reading';
import { Visit } from '../visit';

/** Says why a page cannot be used yet, and offers to read the device again. */
@Component({
  selector: 'app-reading-notice',
  imports: [IonButton, IonSpinner],
  template: `
    @let state = reading();
    @if (state === 'under way') {
      <p role="status">
        <ion-spinner name="crescent" aria-hidden="true" />
        {{ visit?.hasEarlierChange() ? uis.changing : uis.reading }}
      </p>
    } @else if (state !== 'done') {
      <p role="alert">{{ text() }}<br />{{ state.failure }}</p>
      <ion-button fill="outline" (click)="again.emit()">{{ uis.again }}</ion-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-s) var(--app-space-m);
    }
    p {
      display: inline-block;
      margin: 0;
      overflow-wrap: anywhere;
    }
    [role='alert'] {
      color: var(--app-trouble);
    }
    ion-spinner {
      width: 20px;
      height: 20px;
      vertical-align: middle;
    }
  `,
})
export class ReadingNoticeComponent {
  readonly reading = input.required<ReadingState>();
  readonly again = output();

  /**
   * Optional, so that the notice also works where no `Visit` is provided: the template then shows
   * the plain reading text.
   */
  protected readonly visit = inject(Visit, { optional: true });
  protected readonly uis = textsOf(deviceWork);
  /**
   * First line of the failure message, above the reason taken from the state. The default reads
   * `uis`, which must therefore be initialised before it.
   */
  readonly text = input<string>(this.uis.notRead);
}
