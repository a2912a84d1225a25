/*
 * Edits the settings of a rule that opens curtains above one temperature and closes them below
 * another. The temperatures go straight into `settings`, while a curtain is put together in `form`
 * and reaches the settings only with the list that the curtain order hands back. The control
 * method of that curtain decides whether the fields for the temperature difference are shown.
 */
import { Component, model } from '@angular/core';
import { EntryForm } from '@core/open-forms';
import { ChoiceComponent } from '@core/ui/choice.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { CurtainDirectionComponent } from './curtain-direction.component';
import { CurtainOrderComponent } from './curtain-order.component';
import { SimpleCurtain, SimpleVentilation, simpleCurtainFault } from './simple-ventilation';

/** What a rule needs that opens curtains above one temperature and closes them below another. */
@Component({
  selector: 'app-simple-ventilation',
  imports: [
    ChoiceComponent,
    CurtainDirectionComponent,
    CurtainOrderComponent,
    PhraseFieldComponent,
  ],
  template: `
    <section class="card">
      @for (temperature of temperatures; track temperature.field) {
        <app-phrase-field
          [before]="temperature.before"
          [after]="temperature.after"
          [value]="settings()[temperature.field] ?? ''"
          (typed)="change(temperature.field, $event)"
        />
      }
    </section>
    <app-curtain-order
      [curtains]="settings().normalCurtainOnWarm"
      (curtainsChange)="change('normalCurtainOnWarm', $event)"
      [form]="form"
      [fault]="fault"
    >
      <app-curtain-direction [curtain]="curtain().i" />
      <app-choice
        label="控制方式:"
        [choices]="methods"
        [value]="curtain().control_method"
        (chosen)="changeCurtain('control_method', $event)"
      />
      @if (curtain().control_method === '1') {
        @for (line of differences; track $index) {
          <div class="phrase">
            @for (number of line; track number.field) {
              <app-phrase-field
                [before]="number.before"
                [after]="number.after"
                [name]="number.name"
                [value]="curtain()[number.field]"
                (typed)="changeCurtain(number.field, $event)"
              />
            }
          </div>
        }
      }
    </app-curtain-order>
  `,
  styleUrl: './panels.scss',
})
export class SimpleVentilationComponent {
  /**
   * A temperature the rule lacks is undefined and shown as an empty field. It stays undefined
   * until something is typed, which matters because the fault check refuses undefined but counts
   * an emptied text as 0.
   */
  readonly settings = model.required<SimpleVentilation>();

  /**
   * Every number begins at '0', so a curtain passes the fault check without its numbers being
   * touched, and method '0' keeps their fields hidden at first.
   */
  protected readonly form = new EntryForm<SimpleCurtain>(() => ({
    i: '',
    control_method: '0',
    max_temp_diff: '0',
    p_on_maxdiff: '0',
    min_temp_diff: '0',
    effect_seconds: '0',
    adjust_percent: '0',
  }));
  protected readonly curtain = this.form.fields;
  protected readonly temperatures = TEMPERATURES;
  protected readonly methods = METHODS;
  protected readonly differences = DIFFERENCES;
  protected readonly fault = simpleCurtainFault;

  /**
   * Serves the three temperatures and the curtain list alike; `K` makes the value fit the field.
   */
  protected change<K extends keyof SimpleVentilation>(field: K, value: SimpleVentilation[K]): void {
    // Copies the settings, because a signal given the same object again would not notify.
    this.settings.update((settings) => ({ ...settings, [field]: value }));
  }

  /**
   * Touches the form alone; `settings` learns of it when the curtain list changes.
   */
  protected changeCurtain(field: keyof SimpleCurtain, text: string): void {
    this.form.change({ [field]: text });
  }
}

const TEMPERATURES = [
  { field: 'curton_cool_temp', before: '高于', after: '℃,拉开幕布进行降温' },
  { field: 'curton_hot_temp', before: '低于', after: '℃,收拢幕布进行保温温' },
  { field: 'curton_max_airtemp', before: '气温高于', after: '℃,跳出幕布通风' },
] as const;

/**
 * The values are the codes kept in `control_method`; the template compares with '1' to show the
 * fields below.
 */
const METHODS = [
  { value: '0', text: '即时启停' },
  { value: '1', text: '按温差' },
];

/**
 * Each inner array is one line on the page. `name` is given where `before` is empty and the field
 * would have no label of its own; the others carry it as undefined so that the template can read
 * it from every entry.
 */
const DIFFERENCES = [
  [
    {
      field: 'max_temp_diff',
      before: '目标温差大于',
      after: '℃,该幕布开启',
      name: undefined,
    },
    { field: 'p_on_maxdiff', before: '', after: '%', name: '该幕布开启' },
  ],
  [
    {
      field: 'min_temp_diff',
      before: '目标温差小于',
      after: '℃,该幕布开启100%',
      name: undefined,
    },
  ],
  [{ field: 'effect_seconds', before: '生效周期', after: '秒', name: undefined }],
  [{ field: 'adjust_percent', before: '二次增减量', after: '%', name: undefined }],
] as const;
