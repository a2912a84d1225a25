/*
 * Lets the user pick the curtains that a task moves, the position for each, and whether the task
 * waits for it. All three choices live in the one `outputs` model: `moved` and `awaited` hold
 * curtain fields, while positions are written into `switcher`. Each handler derives a new value
 * from the current one, so the parts it does not touch are kept. Position and condition stay
 * disabled until the curtain is ticked as moved.
 */
import { Component, computed, input, model } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { orderFor, withOrder } from '@core/outputs/device-switch-code';
import { isOutOfUse, nameAt } from '@core/outputs/names';
import { Curtain } from '@core/outputs/outputs';
import { POSITION_CODES, PositionCode, positionPercent } from '@core/outputs/position-code';
import { TickComponent } from '@core/ui/tick.component';
import { ChoiceComponent } from '@core/ui/choice.component';
import { job_config } from './job-config.texts';
import { TASK_CURTAINS, TaskOutputs, withCurtain, withMember } from './task-outputs';

/** Where a task moves each curtain, and whether it also waits for the curtain to stand there. */
@Component({
  selector: 'app-task-curtains',
  imports: [TickComponent, ChoiceComponent],
  template: `
    <p>{{ uis.tips }}</p>
    @for (row of rows(); track row.curtain.field) {
      @let isMoved = outputs().moved.has(row.curtain.field);
      <div class="row">
        <label>
          <input
            #moved
            type="checkbox"
            [name]="row.curtain.field"
            [attr.aria-label]="row.name"
            [checked]="isMoved"
            [disabled]="row.isSpare"
            (change)="move(row.curtain, moved.checked)"
          />
        </label>
        <app-choice
          [label]="row.name + uis.position"
          [choices]="positions"
          [value]="orderFor(outputs().switcher, row.curtain)"
          [disabled]="row.isSpare || !isMoved"
          (chosen)="order(row.curtain, $event)"
        />
        <app-tick
          [on]="outputs().awaited.has(row.curtain.field)"
          [disabled]="row.isSpare || !isMoved"
          (ticked)="wait(row.curtain, $event)"
          [label]="uis.used_as_condition"
        />
      </div>
    }
  `,
  styleUrl: './task-curtains.component.scss',
})
export class TaskCurtainsComponent {
  readonly outputs = model.required<TaskOutputs>();
  /** The controller's device names. */
  readonly names = input.required<readonly string[]>();

  protected readonly uis = textsOf(job_config);
  /**
   * A code without a percentage is offered too, under the text for "irrelevant"; the others read
   * like `50%`.
   */
  protected readonly positions = POSITION_CODES.map((value) => {
    const percent = positionPercent(value);
    return { value, text: percent === undefined ? this.uis.irrelevant : `${percent}%` };
  });
  /**
   * Computed, so that names arriving later relabel the rows. A curtain that the names mark as out
   * of use keeps its row, but its controls are disabled.
   */
  protected readonly rows = computed(() =>
    TASK_CURTAINS.map((curtain) => {
      const name = nameAt(this.names(), curtain.nameIndex);
      return { curtain, name, isSpare: isOutOfUse(curtain, this.names()) };
    }),
  );
  /**
   * The template sees only members of the class, hence this reference to the imported function.
   */
  protected readonly orderFor = orderFor;

  protected move(curtain: Curtain, isMoved: boolean): void {
    this.outputs.update((outputs) => withCurtain(outputs, curtain, isMoved));
  }

  /**
   * The position has no field of its own: `withOrder` puts it into `switcher`, and `orderFor`
   * reads it back from there for the choice.
   */
  protected order(curtain: Curtain, position: PositionCode): void {
    this.outputs.update((outputs) => ({
      ...outputs,
      switcher: withOrder(outputs.switcher, curtain, position),
    }));
  }

  /**
   * Whether the chosen position can be waited for is not checked here; the pro edition's checks
   * refuse the task when it is stored.
   */
  protected wait({ field }: Curtain, isAwaited: boolean): void {
    this.outputs.update((outputs) => ({
      ...outputs,
      awaited: withMember(outputs.awaited, field, isAwaited),
    }));
  }
}
