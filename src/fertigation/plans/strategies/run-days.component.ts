/*
 * Shows the run days of the strategy bound to it and writes each change back through the same
 * model signal, so it keeps no state of its own. Ticks and the everyday button go through change()
 * with both the weekday flags and the interval flag, which is how one choice clears the other.
 */
import { Component, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { textsOf } from '@core/i18n/language';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { TickComponent } from '@core/ui/tick.component';
import { irrigationStrategy } from './irrigation-strategy.texts';
import { ALL_DAYS, NO_DAYS, StrategyEdit } from './strategy-file';

/** The days on which a strategy runs: chosen weekdays, or every so many days. One excludes the other. */
@Component({
  selector: 'app-run-days',
  imports: [IonButton, PhraseFieldComponent, TickComponent],
  template: `
    <div class="days">
      @for (day of days; track day; let i = $index) {
        <app-tick [label]="day" [on]="strategy().week_checkbox[i]!" (ticked)="break_day(i)" />
      }
      <ion-button fill="outline" (click)="selectAllDays()">{{ uis.everyday }}</ion-button>
    </div>
    <div class="repeat">
      <app-tick
        [label]="uis.everyother"
        [on]="strategy().cbx_break_days"
        (ticked)="close_all_days($event)"
      />
      <app-phrase-field
        [name]="uis.everyother + ' ' + uis.trigger"
        [value]="strategy().break_days"
        [after]="uis.trigger"
        (typed)="change({ break_days: $event })"
      />
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: inherit;
    }
    .days {
      display: grid;
      grid-template-columns: repeat(3, auto);
      gap: 0 var(--app-space-xs);
      /* The English names of the days stay whole on narrow phones. */
      font-size: min(var(--app-font), 3.9vw);
    }
    ion-button {
      grid-column: 3;
    }
    .repeat {
      display: flex;
      flex-wrap: wrap;
      white-space: nowrap;
      align-items: center;
      gap: var(--app-space-s);
    }
  `,
})
export class RunDaysComponent {
  readonly strategy = model.required<StrategyEdit>();

  protected readonly uis = textsOf(irrigationStrategy);
  /**
   * The position in this list is the index into week_checkbox, so Monday belongs to flag 0 and
   * Sunday to flag 6; reordering the names would tick the wrong days.
   */
  protected readonly days = [
    this.uis.Monday,
    this.uis.Tuesday,
    this.uis.Wednesday,
    this.uis.Thursday,
    this.uis.Friday,
    this.uis.Saturday,
    this.uis.Sunday,
  ];

  protected break_day(day: number): void {
    // Builds a new array and flips one flag: day 2 turns Wednesday over and leaves the others.
    const week_checkbox = this.strategy().week_checkbox.map((on, i) => (i === day ? !on : on));
    this.change({ week_checkbox, cbx_break_days: false });
  }

  protected selectAllDays(): void {
    this.change({ week_checkbox: ALL_DAYS, cbx_break_days: false });
  }

  protected close_all_days(cbx_break_days: boolean): void {
    // Weekdays are cleared whether the interval is ticked or unticked. The typed break_days is
    // left alone, and typing it does not set the tick.
    this.change({ week_checkbox: NO_DAYS, cbx_break_days });
  }

  protected change(part: Partial<StrategyEdit>): void {
    // Makes a new object, so that the signal reports a change and the parent's object is not
    // altered.
    this.strategy.update((strategy) => ({ ...strategy, ...part }));
  }
}
