import { Component, computed, inject, input } from '@angular/core';
import { DevicePage } from '../device-page';
import { textsOf } from '../i18n/language';
import { deviceWork } from './device-work.texts';
import { ReadingNoticeComponent } from './reading-notice.component';

/** Says that the controller did not tell how its outputs are called, and offers to ask it again. */
@Component({
  selector: 'app-naming-notice',
  imports: [ReadingNoticeComponent],
  template: `
    @if (state(); as state) {
      <app-reading-notice [reading]="state" [text]="uis.noNames" (again)="page.loadNames()" />
    }
  `,
  // It leaves no gap among the cards.
  styles: ':host:empty { display: none; }',
})
export class NamingNoticeComponent {
  protected readonly page = inject(DevicePage);
  protected readonly uis = textsOf(deviceWork);
  /** Nothing can be done without them: it says, too, that they are asked. */
  readonly isAwaited = input(false);

  protected readonly state = computed(() => {
    const naming = this.page.naming();
    const isUnderWay = naming === 'under way' && this.isAwaited();
    return typeof naming === 'object' || isUnderWay ? naming : undefined;
  });
}
