/*
 * Edits the plant factory settings of the current configuration. The store's edition picks a
 * policy, readPlantFactory turns the stored keys into a form record, and set changes single fields
 * of it. Saving checks the form against a fresh reading, writes it in one edit through ConfigPage,
 * and only then marks it as saved. PERIODS describes the day and night sections as data, so both
 * can share one layout.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { TickComponent } from '@core/ui/tick.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import {
  Flag,
  POLICIES,
  PlantFactory,
  Temperature,
  plantFactoryFault,
  readPlantFactory,
  writePlantFactory,
} from './plant-factory';
import { plant_factory_config } from './plant-factory-config.texts';

/**
 * Limits headings and effects to keys of the text table, so a misspelt one fails to compile.
 */
type Text = keyof typeof plant_factory_config;

/**
 * One threshold: when the temperature passes key's value in the direction of sign, effect happens.
 */
interface Line {
  readonly key: Temperature;
  readonly sign: '>' | '<';
  readonly effect: Text;
  /** What a usual setting is. */
  readonly hint: string;
}

/**
 * The fan flag and start temperature stand apart from the lines because each period has exactly
 * one of them.
 */
interface Period {
  readonly heading: Text;
  readonly fan: Flag;
  readonly start: Temperature;
  readonly startHint: string;
  readonly lines: readonly Line[];
}

/**
 * Two limits stop the fresh air, one on each side of its start. With the daytime hints it starts
 * above 24 and stops above 27, where the air conditioner takes over, or below 23, where the air
 * conditioner stops too. The hints are examples only: readPlantFactory does not fill an empty
 * setting from them.
 */
const PERIODS: readonly Period[] = [
  {
    heading: 'subtitle2',
    fan: 'br_enbale_fan',
    start: 'br_fan_start_temperature',
    startHint: '24',
    lines: [
      { key: 'br_fan_end_temperature', sign: '>', effect: 'test5', hint: '27' },
      { key: 'br_fan_stop_temperature', sign: '<', effect: 'test5', hint: '23' },
      { key: 'br_start_AC_temperature', sign: '>', effect: 'test6', hint: '27' },
      { key: 'br_stop_AC_temperature', sign: '<', effect: 'test7', hint: '23' },
    ],
  },
  {
    heading: 'subtitle3',
    fan: 'dk_enable_fan',
    start: 'dk_fan_start_temperature',
    startHint: '20',
    lines: [
      { key: 'dk_fan_end_temperature', sign: '>', effect: 'test5', hint: '23' },
      { key: 'dk_fan_stop_temperature', sign: '<', effect: 'test5', hint: '16' },
      { key: 'dk_start_AC_temperature', sign: '>', effect: 'test6', hint: '23' },
      { key: 'dk_stop_AC_temperature', sign: '<', effect: 'test7', hint: '16' },
    ],
  },
];

/** The light period of a plant factory, and its fresh air and cooling by day and by night. */
@Component({
  selector: 'app-plant-factory-config',
  imports: [
    IonContent,
    IonFooter,
    ConfigNoticeComponent,
    InputFieldComponent,
    PageHeaderComponent,
    PhraseFieldComponent,
    RuleActionsComponent,
    TickComponent,
    TimeFieldComponent,
  ],
  providers: [CONFIG_PAGE],
  templateUrl: './plant-factory-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './plant-factory-config.page.scss'],
})
export class PlantFactoryConfigPage {
  protected readonly page = inject(ConfigPage);
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  /**
   * Stands after store and before typed, since fields are initialised in order and the form's
   * reader needs both.
   */
  private readonly policy = POLICIES[this.store.edition];

  protected readonly uis = textsOf(plant_factory_config);
  protected readonly periods = PERIODS;
  /**
   * Takes a function rather than a record, so that the form can be read from the store again.
   */
  private readonly typed = new EntryForm(() => readPlantFactory(this.store, this.policy));
  protected readonly form = this.typed.fields;
  /**
   * Needs uis above it. The arrow function keeps this bound when the button runs it.
   */
  protected readonly actions = [{ text: this.uis.save, run: () => this.onSave() }];

  /**
   * K ties the value to its key: a flag takes a boolean, a temperature or time takes text.
   */
  protected set<K extends keyof PlantFactory>(key: K, value: PlantFactory[K]): void {
    this.typed.change({ [key]: value });
  }

  private onSave(): void {
    const form = this.form();
    // Read again at saving, so the comparison uses what the configuration holds now, not what it
    // held when the page opened.
    const before = readPlantFactory(this.store, this.policy);
    const fault = plantFactoryFault(form, before, this.policy);
    // The fault is a pair of heading and text, spread into the dialog's two arguments.
    if (fault) return void this.message.mention(...fault);
    // When the save is refused the form stays marked as changed, and no success is reported.
    if (!this.page.save((draft) => writePlantFactory(draft, form, this.policy))) return;
    this.typed.markSaved();
    void this.message.mention('确定', '已保存所有数据');
  }
}
