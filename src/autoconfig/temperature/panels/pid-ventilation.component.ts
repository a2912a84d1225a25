/*
 * Edits the settings of a rule that keeps a temperature with curtains. The rule's numbers are
 * written to `settings` as they are typed, whereas the values of a single curtain gather in `form`
 * first. The curtain order gets that form with its fault check and note, and its changed list
 * comes back through `change`.
 */
import { Component, model } from '@angular/core';
import { EntryForm } from '@core/open-forms';
import { CurtainOrderComponent } from './curtain-order.component';
import { PidCurtain, PidVentilation, pidCurtainFault } from './pid-ventilation';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';

/** What a rule needs that keeps a temperature with curtains. */
@Component({
  selector: 'app-pid-ventilation',
  imports: [CurtainOrderComponent, PhraseFieldComponent],
  template: `
    <section class="card">
      @for (line of lines; track $index) {
        <div class="phrase">
          @for (number of line; track number.field) {
            <app-phrase-field
              [before]="number.before"
              [after]="number.after"
              [value]="settings()[number.field]"
              (typed)="change(number.field, $event)"
            />
          }
        </div>
      }
    </section>
    <app-curtain-order
      [curtains]="settings().curtainOnWarm"
      (curtainsChange)="change('curtainOnWarm', $event)"
      [form]="form"
      [fault]="fault"
      [note]="note"
    >
      @for (percent of percents; track percent.field) {
        <app-phrase-field
          [before]="percent.before"
          [after]="percent.after"
          [signed]="true"
          [value]="curtain()[percent.field]"
          (typed)="changeCurtain(percent.field, $event)"
        />
      }
    </app-curtain-order>
  `,
  styleUrl: './panels.scss',
})
export class PidVentilationComponent {
  readonly settings = model.required<PidVentilation>();

  /**
   * The curtain being entered, not yet part of `settings`; it begins with all texts empty.
   */
  protected readonly form = new EntryForm<PidCurtain>(() => ({
    i: '',
    minv: '',
    maxv: '',
    min_step: '',
  }));
  protected readonly curtain = this.form.fields;
  /**
   * The constant stands below the class, which works because fields are initialised when a
   * component is created, after the module has run.
   */
  protected readonly lines = LINES;
  protected readonly percents = PERCENTS;
  protected readonly fault = pidCurtainFault;

  /**
   * Tying the value to `K` lets one method take both a typed text and the curtain list.
   */
  protected change<K extends keyof PidVentilation>(field: K, value: PidVentilation[K]): void {
    // The signal needs a new object: changing the old one in place would notify nobody.
    this.settings.update((settings) => ({ ...settings, [field]: value }));
  }

  protected changeCurtain(field: keyof PidCurtain, text: string): void {
    this.form.change({ [field]: text });
  }

  /**
   * The template passes this on as a bare function, so it must work from its argument alone and
   * not use `this`.
   */
  protected note({ minv, maxv, min_step }: PidCurtain): string {
    return `,升温首开${minv}%,降温首开${maxv},最小幅度${min_step}%`;
  }
}

/**
 * Each inner array becomes one line on the page. `as const` keeps the field names literal, so
 * looking them up in the settings gives a text and not the curtain list.
 */
const LINES = [
  [
    { field: 'curton_temp', before: '调节标准T', after: '℃' },
    { field: 'curton_temp_dead', before: '+-', after: '℃不调节' },
  ],
  [
    { field: 'curton_pidfactor', before: '基础P参数', after: '' },
    { field: 'curton_wstfactor', before: '室外P参数', after: '' },
  ],
  [{ field: 'curton_luxfactor', before: '光照P参数', after: '' }],
] as const;

/**
 * Since -1 is a value here, the template marks these fields as signed.
 */
const PERCENTS = [
  { field: 'minv', before: '升温首开:', after: '-1,0-100%' },
  { field: 'maxv', before: '降温首开:', after: '-1,0-100%' },
  { field: 'min_step', before: '最小幅度:', after: '%(0-100%)' },
] as const;
