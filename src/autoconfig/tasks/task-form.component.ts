/*
 * Presents one task for viewing or editing without changing it itself. The task and the device
 * names come in from the parent, edits leave through `changed`, and the open tab is shared with
 * the parent, which can set it back. The lists below pair the values used in a task with their
 * texts on screen.
 */
import { Component, input, model, output } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { TickComponent } from '@core/ui/tick.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { OutputSelectorComponent } from '@core/ui/output-selector.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { job_config } from './job-config.texts';
import { SensorConditionsComponent } from './sensor-conditions.component';
import { Task } from './task';
import { TaskCurtainsComponent } from './task-curtains.component';
import { TASK_SWITCHES } from './task-outputs';

/**
 * The names say nothing about the contents; `tabs` below ties each to its text, for instance `egg`
 * to the trigger condition.
 */
export type TaskTab = 'filing' | 'egg' | 'pin' | 'star';

/** One task: its name, and on four tabs when it runs, what it waits for and what it switches and moves. */
@Component({
  selector: 'app-task-form',
  imports: [
    TabsComponent,
    TickComponent,
    InputFieldComponent,
    OutputSelectorComponent,
    RadioChoiceComponent,
    SensorConditionsComponent,
    TaskCurtainsComponent,
    TimeFieldComponent,
  ],
  templateUrl: './task-form.component.html',
  styleUrls: ['../../core/ui/cards.scss', './task-form.component.scss'],
})
export class TaskFormComponent {
  readonly task = input.required<Task>();
  /** The controller's device names. */
  readonly names = input.required<readonly string[]>();
  readonly tab = model.required<TaskTab>();
  /**
   * Carries some of the task's fields, not a whole task, so the receiver has to merge it into what
   * it holds.
   */
  readonly changed = output<Partial<Task>>();

  protected readonly uis = textsOf(job_config);
  protected readonly switches = TASK_SWITCHES;
  protected readonly tabs: readonly { value: TaskTab; text: string }[] = [
    { value: 'filing', text: this.uis.basic_parameters },
    { value: 'egg', text: this.uis.trigger_condition },
    { value: 'pin', text: this.uis.switch_operation },
    { value: 'star', text: this.uis.curtain_control },
  ];
  /**
   * Only `repeat` needs an interval: the checks on saving leave `break_seconds` alone for
   * `once_a_day`.
   */
  protected readonly periods = [
    { value: 'once_a_day', text: this.uis.once_a_day },
    { value: 'repeat', text: this.uis.interval },
  ] as const;
  protected readonly validities = [
    { value: 'rb_valid', text: this.uis.effective },
    { value: 'rb_unvalid', text: this.uis.invalid },
  ] as const;
  /**
   * The limits of the readings are checked on saving only under `trig_bycond`; with `trig_ontime`
   * a range such as 30 to 20 raises no fault.
   */
  protected readonly triggers = [
    { value: 'trig_ontime', text: this.uis.point_to_point_execution },
    { value: 'trig_bycond', text: this.uis.conditional_execution },
  ] as const;
}
