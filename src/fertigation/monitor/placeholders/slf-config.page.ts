/*
 * Draws a form from the GROUPS table and keeps what is typed in signals. Each row names a field of
 * EMPTY, and that name links the input, its shown value and the place where `type` stores the
 * text. The direction of the pH adjustment has a signal of its own beside the form. Nothing here
 * sends or stores the input, so it goes with the page.
 */
import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';

/**
 * The keys are also the type of all field names: a new input needs its key here before `row`
 * accepts it. Every value is text, numbers and times included.
 */
const EMPTY = {
  target_ec: '',
  p_ec_scope: '',
  target_ph: '',
  p_pH_scope: '',
  p_fertilize_seconds: '',
  p_time1_break_seconds: '',
  p_time2_start_hhmm: '',
  p_time2_break_seconds: '',
  p_scale1: '',
  p_scale2: '',
  p_scale3: '',
};

interface Row {
  field: keyof typeof EMPTY;
  label: string;
  hint: string;
}

const row = (field: Row['field'], label: string, hint: string): Row => ({ field, label, hint });

/**
 * One card for each entry. Without `heading` the card has no title; `adjustsPh` puts the choice of
 * direction below the inputs. The compiler refuses unknown fields, but does not notice when a
 * field of EMPTY has no row.
 */
const GROUPS: readonly { heading?: string; rows: readonly Row[]; adjustsPh?: boolean }[] = [
  {
    rows: [
      row('target_ec', 'EC目标', '单位mS/cm'),
      row('p_ec_scope', '允许最大偏差+-', '单位mS/cm'),
    ],
  },
  {
    rows: [
      row('target_ph', 'pH目标', '允许1位小数，如5.4'),
      row('p_pH_scope', '允许最大偏差+-', '允许1位小数，如0.2'),
    ],
    adjustsPh: true,
  },
  { rows: [row('p_fertilize_seconds', '每次设备工作的持续时间', '单位秒')] },
  {
    heading: '阶段1开始于00:00',
    rows: [row('p_time1_break_seconds', '施肥间隔时间', '单位-秒')],
  },
  {
    rows: [
      row('p_time2_start_hhmm', '阶段2开始于', 'HH:mm'),
      row('p_time2_break_seconds', '施肥间隔时间', '单位-秒'),
    ],
  },
  {
    rows: [
      row('p_scale1', '母液1', '母液1比例,整数'),
      row('p_scale2', '母液2', '母液2比例,整数'),
      row('p_scale3', '母液3', '母液3比例,整数'),
    ],
  },
];

/** Form for a machine that waters a shallow flow. No machine takes it yet. */
@Component({
  selector: 'app-slf-config',
  imports: [ChoiceComponent, InputFieldComponent, IonContent, PageHeaderComponent],
  template: `
    <app-page-header heading="浅液流施肥机配置" (back)="nav.back()" />
    <ion-content>
      <div class="page">
        @for (group of groups; track group) {
          <section class="card">
            @if (group.heading) {
              <h2>{{ group.heading }}</h2>
            }
            <div class="fields">
              @for (row of group.rows; track row.field) {
                <app-input-field
                  mode="text"
                  [name]="row.field"
                  [label]="row.label"
                  [placeholder]="row.hint"
                  [value]="current_edit()[row.field]"
                  (typed)="type(row.field, $event)"
                />
              }
            </div>
            @if (group.adjustsPh) {
              <app-choice
                label="酸碱调节方向"
                [choices]="directions"
                [value]="direction()"
                (chosen)="direction.set($event)"
              />
            }
          </section>
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../../core/ui/cards.scss',
  styles: `
    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 220px), 1fr));
      gap: var(--app-space-m);
    }
  `,
})
export class SlfConfigPage {
  protected readonly nav = inject(NavController);
  protected readonly groups = GROUPS;
  protected readonly directions = [
    { value: '0', text: '调酸' },
    { value: '1', text: '调碱' },
  ];
  /**
   * Starts at '0', the first of the directions, so one is chosen from the beginning.
   */
  protected readonly direction = signal('0');
  protected readonly current_edit = signal(EMPTY);

  /**
   * Takes the text as it is: the units and formats in the hints are not checked.
   */
  protected type(field: keyof typeof EMPTY, text: string): void {
    // A copy, because a signal tells its readers nothing when it gets the same object back, and
    // EMPTY itself must stay empty. Typing 1.8 into `target_ec` changes that key and leaves the
    // other ten as they were.
    this.current_edit.update((form) => ({ ...form, [field]: text }));
  }
}
