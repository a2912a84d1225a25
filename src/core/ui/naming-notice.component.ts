import { Component, computed, inject, input } from '@angular/core';
import { DevicePage } from '../device-page';
import { textsOf } from '../i18n/language';
import { NO_NAMES } from '../services/name-config';
import { deviceWork } from './device-work.texts';
import { ReadingNoticeComponent } from './reading-notice.component';

/** Says why the names of the controller's outputs are missing, and offers to ask for them again. */
@Component({
  selector: 'app-naming-notice',
  imports: [ReadingNoticeComponent],
  template: `
    @if (notice(); as notice) {
      <app-reading-notice
        [reading]="notice.state"
        [text]="notice.text"
        (again)="page.loadNames()"
      />
    }
  `,
  // An empty notice leaves no gap among the cards.
  styles: ':host:empty { display: none; }',
})
export class NamingNoticeComponent {
  protected readonly page = inject(DevicePage);
  protected readonly uis = textsOf(deviceWork);
  /** Whether the notice also shows while the names are being read, for pages that cannot be used without them. */
  readonly isAwaited = input(false);

  protected readonly notice = computed(() => {
    const naming = this.page.naming();
    if (typeof naming === 'object' && naming.failure === NO_NAMES) {
      return { state: { failure: this.uis.whereToName }, text: this.uis.unnamed };
    }
    const isUnderWay = naming === 'under way' && this.isAwaited();
    return typeof naming === 'object' || isUnderWay
      ? { state: naming, text: this.uis.noNames }
      : undefined;
  });
}
