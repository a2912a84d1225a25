import { Component, input } from '@angular/core';
import { common } from '../i18n/common';
import { textsOf } from '../i18n/language';

/**
 * Shows the values that a device has last reported. Old values are dimmed and marked, on all pages alike. The
 * mark takes up no room and no taps, and stays in sight for as long as any of the values is.
 */
@Component({
  selector: 'app-live-values',
  template: `
    @if (isOld()) {
      <p>
        <strong>{{ uis.old }}</strong>
      </p>
    }
    <div [class.old]="isOld()"><ng-content /></div>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      position: sticky;
      top: var(--app-space-xs);
      z-index: 1;
      height: 0;
      margin: 0;
      text-align: end;
      pointer-events: none;
    }
    strong {
      display: inline-block;
      margin: 0 var(--app-space-xs);
      padding: 0 var(--app-space-s);
      border: 1px solid var(--app-trouble);
      border-radius: var(--app-radius);
      background: var(--app-ground);
      color: var(--app-trouble);
      font-size: var(--app-font-small);
    }
    .old {
      opacity: 0.6;
    }
  `,
})
export class LiveValuesComponent {
  readonly isOld = input.required<boolean>();

  protected readonly uis = textsOf(common);
}
