import { Component } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { CONFIG_PAGE } from '../config-page';
import { feed_light_config } from './feed-light-config.texts';
import { FillLightEditor } from './fill-light-editor';
import { FillLightFrameComponent } from './fill-light-frame.component';
import { sunrise } from './sunrise';

/** When the lamps lengthen the day in the morning. */
@Component({
  selector: 'app-nt-sunrise',
  imports: [ChoiceComponent, FillLightFrameComponent, InputFieldComponent, TimeFieldComponent],
  template: `
    @let form = light.form();
    <app-fill-light-frame
      [heading]="uis.nt_sunrise"
      [switchText]="uis.start_nt_sunrise"
      [light]="light"
    >
      <section class="card">
        <app-choice
          [stacked]="true"
          name="sunrise_state"
          [label]="uis.sunrise_state + ':'"
          [heading]="uis.sunrise_state"
          [choices]="starts"
          [value]="form.type"
          (chosen)="light.change({ type: $event })"
        />
        @if (form.type === '1') {
          <app-time-field
            format="HH:mm:ss"
            [label]="uis.start_time"
            [value]="form.start_time"
            (valueChange)="light.change({ start_time: $event })"
          />
        }
      </section>
      <section class="card">
        <h2>{{ uis.end_condition }}</h2>
        <app-input-field
          name="air_max_light"
          [label]="uis.sunrise_01"
          [unit]="'lux ' + uis.sunrise_03"
          [value]="form.air_max_light"
          (typed)="light.change({ air_max_light: $event })"
        />
        <app-input-field
          name="max_light"
          [label]="uis.sunrise_02"
          [unit]="'lux ' + uis.sunrise_03"
          [value]="form.max_light"
          (typed)="light.change({ max_light: $event })"
        />
        <app-time-field
          class="label-last"
          format="HH:mm:ss"
          [label]="uis.end_time"
          [value]="form.end_time"
          (valueChange)="light.change({ end_time: $event })"
        />
      </section>
    </app-fill-light-frame>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    /* Its words go on from the time. */
    .label-last {
      --app-time-indent: 0;

      flex-flow: row-reverse wrap-reverse;
      justify-content: flex-end;
    }
  `,
  providers: [CONFIG_PAGE],
})
export class NtSunrisePage {
  protected readonly uis = textsOf(feed_light_config);
  protected readonly light = new FillLightEditor(sunrise);

  protected readonly starts = [
    { value: '0', text: this.uis.sunrise_start },
    { value: '1', text: this.uis.time_start_sunrise },
  ] as const;
}
