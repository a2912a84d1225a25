import { Component, computed, inject } from '@angular/core';
import { DevicePage } from '../device-page';
import { textsOf } from '../i18n/language';
import { deviceWork } from './device-work.texts';
import { ReadingNoticeComponent } from './reading-notice.component';

/** Says that the controller did not tell how its outputs are called, and offers to ask it again. */
@Component({
  selector: 'app-naming-notice',
  imports: [ReadingNoticeComponent],
  template: `
    @if (failure(); as failure) {
      <app-reading-notice [reading]="failure" [text]="uis.noNames" (again)="page.loadNames()" />
    }
  `,
  // It leaves no gap among the cards.
  styles: ':host:empty { display: none; }',
})
export class NamingNoticeComponent {
  protected readonly page = inject(DevicePage);
  protected readonly uis = textsOf(deviceWork);
  protected readonly failure = computed(() => {
    const naming = this.page.naming();
    return typeof naming === 'object' ? naming : undefined;
  });
}
