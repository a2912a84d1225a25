import { Component, inject, input, output } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { ReadingState } from '@core/reading';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';

/**
 * Says why the zone cannot be commanded yet, and after that what stands within. Both take the same room, so that
 * nothing below moves when the answers come in.
 */
@Component({
  selector: 'app-zone-notice',
  imports: [NamingNoticeComponent, ReadingNoticeComponent],
  template: `
    @if (reading() !== 'done') {
      <app-reading-notice [reading]="reading()" (again)="again.emit()" />
    } @else if (page.naming() !== 'done') {
      <app-naming-notice [isAwaited]="true" />
    } @else {
      <p><ng-content /></p>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-items: center;
      min-height: 4.5em;
    }
    p {
      margin: 0;
      color: var(--app-text-soft);
    }
    @media (min-width: 600px) {
      :host {
        min-height: 3.5em;
      }
    }
  `,
})
export class ZoneNoticeComponent {
  protected readonly page = inject(DevicePage);
  readonly reading = input.required<ReadingState>();
  readonly again = output();
}
