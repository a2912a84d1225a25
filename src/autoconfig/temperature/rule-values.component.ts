import { Component, input, output } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { auto_temperature } from './temperature-config.texts';
import type { RuleForm, RuleValue } from './rule-form';

const FIELDS = [
  {
    value: 'temperature',
    label: 'start_temp',
    ask: 'pls_in_time',
    wrong: 'il_temp',
    signed: true,
  },
  {
    value: 'cancel_temperature',
    label: 'cancel_temp',
    ask: 'pls_cancel_time',
    wrong: 'il_cancel_temp',
    signed: true,
  },
  { value: 'humi', label: 'want_humi', ask: 'pls_in_humi', wrong: 'il_humi', signed: false },
  {
    value: 'cancel_humi',
    label: 'cancel_humi',
    ask: 'pls_cancel_humi',
    wrong: 'il_humi',
    signed: false,
  },
] as const;

/** When a rule holds: its temperatures and humidities, in every control mode. */
@Component({
  selector: 'app-rule-values',
  imports: [InputFieldComponent],
  template: `
    <div class="pair">
      @for (field of fields; track field.value) {
        @let typed = form()[field.value];
        <app-input-field
          [name]="field.value"
          [label]="uis[field.label]"
          [placeholder]="uis[field.ask]"
          [signed]="field.signed"
          [fault]="isWrong(typed) ? uis[field.wrong] : ''"
          [value]="typed"
          (typed)="type(field.value, $event)"
        />
      }
    </div>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class RuleValuesComponent {
  readonly form = input.required<RuleForm>();
  readonly changed = output<Partial<RuleForm>>();

  protected readonly uis = textsOf(auto_temperature);
  protected readonly fields = FIELDS;

  protected type(value: RuleValue, text: string): void {
    this.changed.emit({ [value]: text });
  }

  /** Only a hint: -10.5 is a temperature, too. */
  protected isWrong(text: string): boolean {
    return text === '' || text.length > 4;
  }
}
