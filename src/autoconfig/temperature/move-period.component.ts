/*
 * Lets the user pick a new time for the selected period and confirm it. The picked time goes into
 * the movedTime signal of the shared period editor, and the button has that editor do the move.
 */
import { Component, inject } from '@angular/core';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { readParts } from '@core/ui/time-parts';
import { PeriodEditor } from './period-editor';

/** Gives the selected period another start. */
@Component({
  selector: 'app-move-period',
  imports: [RuleActionsComponent, TimeFieldComponent],
  template: `
    <section class="card">
      <app-time-field label="修改为:" [value]="periods.movedTime()" (valueChange)="pick($event)" />
      <app-rule-actions [actions]="actions" />
    </section>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class MovePeriodComponent {
  protected readonly periods = inject(PeriodEditor);

  protected readonly actions = [{ text: '确定', run: () => this.periods.move() }];

  /** The seconds stay. */
  protected pick(time: string): void {
    this.periods.movedTime.update((before) => {
      // Picking 09:45 over 08:30:15 gives 09:45:15; where the time before can't be read, the
      // seconds become 00.
      const [, , seconds = '00'] = readParts(before, 'HH:mm:ss') ?? [];
      return `${time}:${seconds}`;
    });
  }
}
