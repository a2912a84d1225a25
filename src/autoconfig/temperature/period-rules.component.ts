/*
 * Shows the list of rules of the selected period and, below it, the form for one rule. The
 * component keeps no state of its own: the form lives in the `RuleEditor` of `PeriodEditor`, and
 * the control mode with its curtain settings in `ControlModes`. The chosen mode decides what
 * follows the common values: the outputs for "0", and one of the two curtain panels for "1" and
 * "2".
 */
import { Component, inject } from '@angular/core';
import { ChoiceComponent } from '@core/ui/choice.component';
import { OutputSelectorComponent } from '@core/ui/output-selector.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { ControlMode, ControlModes } from './control-modes';
import { PidVentilationComponent } from './panels/pid-ventilation.component';
import { SimpleVentilationComponent } from './panels/simple-ventilation.component';
import { PeriodEditor } from './period-editor';
import { POLICIES } from './policies';
import { RuleValuesComponent } from './rule-values.component';

/**
 * The values are the ones the template compares with, so a new mode needs a branch there as well;
 * without one, just the common values would be shown.
 */
const MODES: readonly { value: ControlMode; text: string }[] = [
  { value: '0', text: '强制升降温' },
  { value: '1', text: '幕布PID通风' },
  { value: '2', text: '幕布精简通风' },
];

/**
 * The rules of the selected period and the form of one. Hide it while it is not wanted: a slow phone takes
 * half a second to build it, and growers go from period to period.
 */
@Component({
  selector: 'app-period-rules',
  imports: [
    ChoiceComponent,
    OutputSelectorComponent,
    PidVentilationComponent,
    RuleListComponent,
    RuleValuesComponent,
    SimpleVentilationComponent,
  ],
  template: `
    @if (rules.rows().length > 0) {
      <section class="card">
        <app-rule-list
          [rows]="rules.rows()"
          [selected]="rules.selected()"
          (opened)="rules.open($event)"
        />
      </section>
    }
    <section class="card">
      @if (hasCurtainModes) {
        <app-choice
          label="控制方式:"
          heading="温控方式"
          [choices]="modes"
          [value]="control.mode()"
          (chosen)="control.choose($event)"
        />
      }
      <app-rule-values [form]="rules.form()" (changed)="rules.change($event)" />
      @if (control.mode() === '0') {
        <app-output-selector
          [names]="names()"
          [code]="rules.form().code"
          (codeChange)="rules.change({ code: $event })"
        />
      }
    </section>
    @switch (control.mode()) {
      @case ('1') {
        <app-pid-ventilation [(settings)]="control.pid.settings" />
      }
      @case ('2') {
        <app-simple-ventilation [(settings)]="control.simple.settings" />
      }
    }
  `,
  styleUrl: './panels/panels.scss',
})
export class PeriodRulesComponent {
  /**
   * The same editor that `PeriodEditor` resets when another period is opened, so the form follows
   * the selection without any code here.
   */
  protected readonly rules = inject(PeriodEditor).rules;
  protected readonly control = inject(ControlModes);
  protected readonly names = inject(ConfigPage).deviceNames;

  /**
   * Looked up once, when the component is created. It hides the choice of mode but not the panels,
   * which depend on `control.mode()` alone.
   */
  protected readonly hasCurtainModes = POLICIES[inject(ConfigStore).edition].hasCurtainModes;
  protected readonly modes = MODES;
}
