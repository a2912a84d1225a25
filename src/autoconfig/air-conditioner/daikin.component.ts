/*
 * Draws a form for one Daikin unit and sends its start or stop at once. Each typed text goes
 * through `type` into the `form` signal, from which the names of the unit and of the start command
 * are derived. `send` checks the number fields, passes the command to `ConfigPage`, which orders
 * the commands of a unit, and reports the outcome in a toast. The buttons ask that same order
 * whether their command is still under way.
 */
import { Component, computed, inject } from '@angular/core';
import { Refusal, changeFailureText } from '@core/failure';
import { Device } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { isSendable } from '@core/numbers';
import { AirConditionerCommandService } from '@core/services/configuration-commands';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { ConfigPage } from '../config-page';
import { air_condition_config } from './air-condition-config.texts';

/**
 * Its keys are also the only ones that `type` accepts. All values are texts, as they come from
 * input fields.
 */
const EMPTY = { address: '', control: '', temperature: '', wind: '' };

/** Starts and stops a Daikin air conditioner at once; nothing of it is stored. */
@Component({
  selector: 'app-daikin',
  imports: [ChoiceComponent, CommandButtonComponent, InputFieldComponent],
  template: `
    @let edit = form();
    <section class="card">
      @for (field of fields; track field.key) {
        <app-input-field
          [label]="field.label + ':'"
          [unit]="field.unit"
          [placeholder]="field.hint"
          [value]="edit[field.key]"
          (typed)="type(field.key, $event)"
        />
      }
      <app-choice
        [label]="uis.serial_number + ':'"
        [choices]="controls"
        [value]="edit.control"
        (chosen)="type('control', $event)"
      />
      <div class="pair">
        <app-command-button
          [label]="uis.btn_start"
          [busy]="order().isUnderWay(startText())"
          (pressed)="send('start')"
        />
        <app-command-button
          color="danger"
          [label]="uis.btn_stop"
          [busy]="order().isStopping()"
          (pressed)="send('stop')"
        />
      </div>
    </section>
  `,
  styleUrl: '../../core/ui/cards.scss',
  providers: [AirConditionerCommandService],
})
export class DaikinComponent {
  private readonly page = inject(ConfigPage);
  private readonly commands = inject(AirConditionerCommandService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(air_condition_config);
  /**
   * The order counts: it is that of the inputs on the page, and `send` names the first wrong field
   * in it.
   */
  protected readonly fields = [
    { key: 'address', label: this.uis.air_conditioning_address, hint: '1', unit: '' },
    { key: 'temperature', label: this.uis.ac_temperature, hint: '23', unit: '℃' },
    { key: 'wind', label: this.uis.ac_wind, hint: '27', unit: 'm/s' },
  ] as const;
  protected readonly controls = ['0', '1', '2'].map((value) => ({ value, text: value }));

  protected readonly form = this.page.perDevice(() => EMPTY);
  /**
   * Names a start by the whole form, so any changed field makes it another command and frees the
   * start button.
   */
  protected readonly startText = computed(() => JSON.stringify(this.form()));
  /**
   * The leading word keeps these names apart from the `infrared` ones on the page. Address and
   * control number both belong to the name, so controls 0 and 1 at one address have separate
   * orders.
   */
  private readonly unit = computed(() => `daikin ${this.form().address} ${this.form().control}`);
  protected readonly order = computed(() => this.page.orderOf(this.unit()));

  protected type(key: keyof typeof EMPTY, text: string): void {
    // Builds a new object, since the devices share `EMPTY` as their first value and the signal
    // notices only a changed reference. A typed `" 23 "` is kept as `"23"`.
    this.form.update((form) => ({ ...form, [key]: text.trim() }));
  }

  protected async send(command: 'start' | 'stop'): Promise<void> {
    const form = this.form();
    const wrong = this.fields.find(({ key }) => !isSendable(form[key]));
    if (wrong) return void this.message.toast(`${wrong.label} ${this.uis.invalid}`);
    // Both names are taken before the `await`, together with `form`, so later typing changes
    // neither the order used nor the values sent.
    const [unit, name] = [this.unit(), this.startText()];
    const send = (device: Device) => this.commands.send(device, command === 'start', form);
    // A toast, as a dialog that comes late would lie over the stop button.
    const failed = (_: string, failure: unknown) => {
      // A refusal gets a fixed text; other failures also show what `changeFailureText` makes of
      // them.
      const isRefused = failure instanceof Refusal;
      const why = isRefused ? '注册失败!' : `后台修改失败\n${changeFailureText(failure)}`;
      void this.message.toast(why);
    };
    const accepted =
      command === 'stop'
        ? await this.page.stop(unit, send, failed)
        : await this.page.command(unit, { name, send }, failed);
    // Failures have been reported by `failed`, so nothing is added for them here.
    if (accepted) void this.message.toast('注册成功!');
  }
}
