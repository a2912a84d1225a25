/*
 * Edits the watering rule of one soil sensor at a time. It starts with the first sensor that has a
 * rule, or with an empty rule if there is none, and choosing a sensor opens the form on what is
 * stored for it. Typing and ticking change only the form; saving checks the rule, then the place
 * for it, writes it through the page and at last marks the form as saved.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { TickComponent } from '@core/ui/tick.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import {
  EMPTY_SOIL_RULE,
  SENSORS,
  SOIL_POLICIES,
  Sensor,
  SoilRule,
  firstWithRule,
  hasPlaceFor,
  isOpened,
  readSoilRule,
  soilRuleFault,
  writeSoilRule,
} from './soil-rules';
import { watering } from './waterjob-config.texts';
import { wateringValves } from './watering-valves';

/** Waters when the soil has a certain humidity: one rule for each soil sensor. */
@Component({
  selector: 'app-soil-watering',
  imports: [
    IonButton,
    ConfigNoticeComponent,
    InputFieldComponent,
    RadioChoiceComponent,
    TickComponent,
  ],
  template: `
    @let edit = rule();
    <app-config-notice />
    <section class="card">
      <h2>{{ uis.sensor }}<b>*</b></h2>
      <app-radio-choice
        [label]="uis.sensor"
        [choices]="sensors"
        [value]="sensor() ?? ''"
        (chosen)="choose($event)"
      />
    </section>
    <section class="card">
      <h2>{{ uis.humiditycond }}<b>*</b></h2>
      <app-input-field
        [label]="uis.whenhumiditycond"
        [unit]="uis.percentagewhen"
        [value]="edit.wet"
        (typed)="change({ wet: $event })"
      />
      <div role="group" [attr.aria-label]="uis.whichwatering">
        <p>{{ uis.whichwatering }}</p>
        <div class="valves">
          @for (valve of valves(); track valve.number) {
            <app-tick
              [label]="valve.name"
              [disabled]="!valve.isValve"
              [on]="isOpened(edit, valve)"
              (ticked)="tick(valve.number, $event)"
            />
          }
        </div>
      </div>
      <app-input-field
        [label]="uis.willlast"
        [unit]="uis.minute"
        [value]="edit.minutes"
        (typed)="change({ minutes: $event })"
      />
    </section>
    <ion-button size="large" (click)="save()">{{ uis.save }}</ion-button>
  `,
  styleUrls: ['../../core/ui/cards.scss', './watering.scss'],
})
export class SoilWateringComponent {
  private readonly page = inject(ConfigPage);
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  /**
   * Field initializers run in order, so this must stay below the store, as the list of sensors
   * must stay below the texts.
   */
  private readonly policy = SOIL_POLICIES[this.store.edition];

  protected readonly uis = textsOf(watering);
  protected readonly sensors = SENSORS.map((value) => ({
    value,
    text: this.uis[`sensor${value}`],
  }));
  protected readonly valves = computed(() => wateringValves(this.page.relayNames()));
  /**
   * The template reaches only members of the class, so the imported function is made one.
   */
  protected readonly isOpened = isOpened;

  protected readonly sensor = this.page.perDevice(() => firstWithRule(this.store));
  /**
   * Unticking and reticking valve 1 of [1, 2] leaves [2, 1], because tick() appends; as a Set, the
   * list tells which valves are ticked and not when.
   */
  private readonly typed = new EntryForm(() => this.read(this.sensor()), {
    // Whatever order they were ticked in.
    stored: (rule) => ({ ...rule, valves: new Set(rule.valves) }),
  });
  protected readonly rule = this.typed.fields;

  protected choose(sensor: Sensor): void {
    this.sensor.set(sensor);
    this.typed.open(this.read(sensor));
  }

  protected change(part: Partial<SoilRule>): void {
    this.typed.change(part);
  }

  protected tick(valve: number, on: boolean): void {
    // The valve is taken out first even when it is being ticked, so it cannot be listed twice:
    // ticking 2 in [1, 2] gives [1, 2] again.
    const others = this.rule().valves.filter((other) => other !== valve);
    this.change({ valves: on ? [...others, valve] : others });
  }

  protected save(): void {
    // Read once, so that the rule that was checked is the one that is written.
    const [sensor, rule, valves] = [this.sensor(), this.rule(), this.valves()];
    const fault = soilRuleFault(this.policy, sensor, rule, valves);
    // A missing sensor is already a fault; testing it again narrows the type for the calls below.
    if (fault !== undefined || !sensor) return void this.message.mention('提示', fault ?? '');
    // Sensor 3 uses block 6, so a configuration that declares its size and has five rule blocks is
    // turned away here, before anything is written.
    if (this.policy.hasFixedBlocks && !hasPlaceFor(this.store, sensor)) {
      return void this.message.mention('配置保存失败', this.uis.noPlace);
    }
    // Without a truthy result nothing more happens here: the form is not marked as saved and no
    // success is announced.
    if (!this.page.save((draft) => writeSoilRule(draft, sensor, rule, valves))) return;
    this.typed.markSaved();
    void this.message.mention('提示', `土壤传感器${sensor}信息保存完成！${this.policy.saved}`);
  }

  private read(sensor: Sensor | undefined): SoilRule {
    return sensor ? readSoilRule(this.store, sensor) : EMPTY_SOIL_RULE;
  }
}
