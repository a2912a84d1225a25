/*
 * Shows a card, while isOpen is true, that turns a typed light level and a duration into a total
 * by way of lightTotal. Nothing is written to the configuration. The typed texts and the result
 * are signals of the component and not part of the card, so they are still there when it is closed
 * and opened again.
 */
import { Component, inject, model, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { textsOf } from '@core/i18n/language';
import { parseNumber } from '@core/numbers';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { feed_light_config } from './feed-light-config.texts';
import { lightTotal } from './sunset';

/** Tries out how much light a day brings, to find the total below which the lamps shall help. */
@Component({
  selector: 'app-light-calculator',
  imports: [IonButton, InputFieldComponent],
  template: `
    @if (isOpen()) {
      <section class="card">
        <app-input-field
          name="light_standard_value"
          [label]="uis.light_standard_value"
          unit="lux"
          [value]="lux()"
          (typed)="lux.set($event)"
        />
        <h2>{{ uis.light_time }}</h2>
        <div class="pair">
          <app-input-field
            name="light_hour"
            [label]="uis.light_hour"
            [value]="hours()"
            (typed)="hours.set($event)"
          />
          <app-input-field
            name="light_minute"
            [label]="uis.light_minute"
            [value]="minutes()"
            (typed)="minutes.set($event)"
          />
        </div>
        <output>{{ result() }}</output>
        <div class="pair">
          <ion-button (click)="calculate()">{{ uis.calculate }}</ion-button>
          <ion-button fill="outline" (click)="isOpen.set(false)">
            {{ uis.close_calculate }}
          </ion-button>
        </div>
      </section>
    }
  `,
  styleUrls: ['../../core/ui/cards.scss', './results.scss'],
})
export class LightCalculatorComponent {
  private readonly message = inject(AlertToastPresenter);

  /**
   * A two-way model, because the close button in the card sets it as well as the parent.
   */
  readonly isOpen = model.required<boolean>();

  protected readonly uis = textsOf(feed_light_config);
  protected readonly lux = signal('');
  protected readonly hours = signal('');
  protected readonly minutes = signal('');
  /**
   * Changes only in calculate(), so an earlier total stays in view while other numbers are typed.
   */
  protected readonly result = signal('');

  protected calculate(): void {
    const lux = parseNumber(this.lux());
    if (lux === undefined) return void this.message.mention('输入错误', '请输入光照标准值');
    // A time that is empty or no number counts as 0, and the 0 is put into the field so the user
    // sees what was calculated with. Empty hours and '30' minutes give half an hour. Without this,
    // a text such as 'abc' would become NaN in Number() below.
    for (const part of [this.hours, this.minutes])
      if (parseNumber(part()) === undefined) part.set('0');
    this.result.set(`${lightTotal(lux, Number(this.hours()), Number(this.minutes()))}摩尔`);
  }
}
