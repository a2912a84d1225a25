/*
 * Shows a tick for each known reading, and input fields for those with limits, over the
 * `conditions` of one task. Rows come from `SENSOR_CONDITIONS`, their values from the model under
 * the row's key, with `NO_CONDITION` standing in where the task has no entry. Ticks and typing
 * both end in `change`, which puts a new object into the model and so tells the parent.
 */
import { Component, model } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { TickComponent } from '@core/ui/tick.component';
import { job_config } from './job-config.texts';
import { SENSOR_CONDITIONS } from './sensor-conditions';
import { Condition, NO_CONDITION, Task } from './task';
import { SIGNED_NUMBER } from '@core/ui/keyboard';

/** The readings that a task waits for. What is typed stays while a condition is off. */
@Component({
  selector: 'app-sensor-conditions',
  imports: [TickComponent],
  template: `
    @for (row of rows; track row.key) {
      @let condition = conditions()[row.key] ?? none;
      <div class="row">
        <app-tick
          [name]="row.key"
          [on]="condition.on"
          (ticked)="change(row.key, { on: $event })"
          [label]="uis[row.caption]"
        />
        @if (row.limits.length > 0) {
          <span>
            @for (limit of row.limits; track limit; let i = $index) {
              @if (i > 0) {
                {{ uis.to }}
              }
              <input
                #field
                [attr.inputmode]="SIGNED_NUMBER"
                autocomplete="off"
                [name]="row.key + '.' + limit"
                [attr.aria-label]="uis[row.caption] + (i > 0 ? ' ' + uis.to : '')"
                [value]="condition.limits[i] ?? ''"
                (input)="type(row.key, i, field.value)"
              />
            }
          </span>
        }
      </div>
    }
  `,
  styleUrl: './sensor-conditions.component.scss',
})
export class SensorConditionsComponent {
  protected readonly SIGNED_NUMBER = SIGNED_NUMBER;
  readonly conditions = model.required<Task['conditions']>();

  protected readonly uis = textsOf(job_config);
  protected readonly rows = SENSOR_CONDITIONS;
  protected readonly none = NO_CONDITION;

  /**
   * Merges `part` into one condition: `{ on: false }` keeps its limits. It copies instead of
   * writing in place, as `NO_CONDITION` is shared by the rows without an entry.
   */
  protected change(key: string, part: Partial<Condition>): void {
    this.conditions.update((all) => ({
      ...all,
      [key]: { ...(all[key] ?? NO_CONDITION), ...part },
    }));
  }

  /**
   * Typing 26 at place 1 of `['18', '25']` gives `['18', '26']`. `map` keeps the length, so
   * `limits` must already have an entry at `place`.
   */
  protected type(key: string, place: number, text: string): void {
    const { limits } = this.conditions()[key] ?? NO_CONDITION;
    this.change(key, { limits: limits.map((limit, i) => (i === place ? text : limit)) });
  }
}
