/*
 * Puts the daytime settings into the shared frame: which light reading decides, its two limits, a
 * delay and the shade tick. The editor's form signal is the one source of what the fields show,
 * and each input reports back through light.change(). The frame gets the same editor for its
 * switch and for saving. The chosen reading also decides which limits are on the page.
 */
import { Component, computed } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { TickComponent } from '@core/ui/tick.component';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { CONFIG_PAGE } from '../config-page';
import { LightLimit, daytime } from './daytime';
import { feed_light_config } from './feed-light-config.texts';
import { FillLightEditor } from './fill-light-editor';
import { FillLightFrameComponent } from './fill-light-frame.component';

/** When the lamps help the sun out during the day. */
@Component({
  selector: 'app-nt-daily',
  imports: [TickComponent, ChoiceComponent, FillLightFrameComponent, InputFieldComponent],
  template: `
    @let form = light.form();
    <app-fill-light-frame
      [heading]="uis.nt_daily"
      [switchText]="uis.start_nt_daily"
      [light]="light"
    >
      <section class="card">
        <app-choice
          [stacked]="true"
          name="daily_state"
          [label]="uis.daily_state + ':'"
          [heading]="uis.daily_state"
          [choices]="readings"
          [value]="form.type"
          (chosen)="light.change({ type: $event })"
        />
        @for (limit of limits(); track limit.key) {
          <app-input-field
            [name]="limit.key"
            [label]="limit.text"
            [unit]="'lux, ' + limit.effect"
            [value]="form[limit.key]"
            (typed)="type(limit.key, $event)"
          />
        }
      </section>
      <section class="card">
        <app-input-field
          name="swith_delay_minute"
          [label]="uis.coincide_condition"
          [unit]="uis.coincide_condition_later"
          [value]="form.swith_delay_minute"
          (typed)="light.change({ swith_delay_minute: $event })"
        />
        <p>{{ uis.exceed_condition }}</p>
        <app-tick
          name="closeWhenShade"
          [on]="form.closeWhenShade"
          (ticked)="light.change({ closeWhenShade: $event })"
          [label]="uis.text"
        />
      </section>
    </app-fill-light-frame>
  `,
  styleUrl: '../../core/ui/cards.scss',
  providers: [CONFIG_PAGE],
})
export class NtDailyPage {
  protected readonly uis = textsOf(feed_light_config);
  /**
   * Created in a field initializer because the editor calls inject() while it is set up.
   */
  protected readonly light = new FillLightEditor(daytime);

  /**
   * The empty value stands for a choice not made yet. In the pro edition a light that is on cannot
   * be saved with it.
   */
  protected readonly readings = [
    { value: '', text: this.uis.not_condition_light },
    { value: '0', text: this.uis.weather_station_light },
    { value: '1', text: this.uis.indoor_light },
  ] as const;

  /**
   * Looked up by the value of the reading, so each value in `readings` needs an entry here. A key
   * serves both as the name of the input and as the form field it shows and changes. In each pair
   * the first limit starts the lamps and the second turns them off.
   */
  private readonly limitsOf = {
    '': [],
    '0': [
      {
        key: 'air_min_lux',
        text: this.uis.weather_station_light_min,
        effect: this.uis.start_light,
      },
      {
        key: 'air_max_lux',
        text: this.uis.weather_station_light_max,
        effect: this.uis.close_light,
      },
    ],
    '1': [
      { key: 'min_light', text: this.uis.indoor_light_min, effect: this.uis.start_light },
      { key: 'max_light', text: this.uis.indoor_light_max, effect: this.uis.close_light },
    ],
  } as const;
  /**
   * Type '0' gives air_min_lux and air_max_lux, '1' gives min_light and max_light, and no choice
   * gives no field.
   */
  protected readonly limits = computed(() => this.limitsOf[this.light.form().type]);

  /**
   * The key is computed: type('air_max_lux', '900') becomes change({ air_max_lux: '900' }). The
   * text goes into the form as typed, and is checked as a number only on saving.
   */
  protected type(limit: LightLimit, text: string): void {
    this.light.change({ [limit]: text });
  }
}
