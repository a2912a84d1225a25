/*
 * Lets the user edit two lists of constraints, one for weather and one for devices, a section at a
 * time. Each list has an editor of its own, built on the shared constraint rules, and the open
 * section decides which editor, actions and headings are in use. The fields build on one another
 * from top to bottom: texts first, then the editors, then the actions made from both.
 */
import { Component, Signal, computed, inject, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { OutputSelectorComponent } from '@core/ui/output-selector.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { RuleEditor } from '../rule-editor';
import { constraintRules } from './constraint-rules';
import { deviceConstraints } from './device-constraints';
import { WIND_DIRECTIONS, restrain_config } from './restrain-config.texts';
import {
  WEATHER_CONDITIONS,
  WeatherCondition,
  WeatherLimit,
  chosenCondition,
  weatherConstraints,
} from './weather-constraints';

/** When the weather or other outputs forbid it, outputs are switched off or driven to a safe position. */
@Component({
  selector: 'app-restrain-config',
  imports: [
    IonContent,
    IonFooter,
    TabsComponent,
    ChoiceComponent,
    ConfigNoticeComponent,
    InputFieldComponent,
    NamingNoticeComponent,
    OutputSelectorComponent,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
  ],
  providers: [CONFIG_PAGE],
  templateUrl: './restrain-config.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class RestrainConfigPage {
  protected readonly page = inject(ConfigPage);
  protected readonly uis = textsOf(restrain_config);
  protected readonly none = textsOf(common).none;
  protected readonly conditions = WEATHER_CONDITIONS.map(({ state, option }) => ({
    value: state,
    text: this.uis[option],
  }));
  /**
   * The value is the position in the list as text, and it is what gets stored: 0 for
   * north-northeast, 1 for northeast, 15 for north.
   */
  protected readonly directions = WIND_DIRECTIONS.map((key, i) => ({
    value: String(i),
    text: this.uis[key],
  }));

  /**
   * Has to run while the page is being constructed, because constraintRules injects the store.
   */
  protected readonly weather = new RuleEditor(constraintRules(weatherConstraints));
  protected readonly device = new RuleEditor(constraintRules(deviceConstraints));
  protected readonly sections = [
    { value: 'weather', text: this.uis.weather_restrain },
    { value: 'device', text: this.uis.deivce_restrain },
  ] as const;
  protected readonly section = this.page.perDevice<'weather' | 'device'>(() => 'weather');
  protected readonly editor = computed(() =>
    this.section() === 'weather' ? this.weather : this.device,
  );
  /**
   * Built once for each editor; it must stay below uis and both editors, which actionsOf reads.
   */
  private readonly sectionActions = {
    weather: this.actionsOf(this.weather),
    device: this.actionsOf(this.device),
  };
  /**
   * The section picks a signal and the last call reads it, so a change of either brings new
   * actions.
   */
  protected readonly actions = computed(() => this.sectionActions[this.section()]());
  /**
   * These must match the columns that the two kinds return: name, maximum and minimum for weather,
   * the name alone for devices.
   */
  protected readonly headings = computed(() => {
    const { constraint_condition, max, min, restrain_name } = this.uis;
    return this.section() === 'weather' ? [constraint_condition, max, min] : [restrain_name];
  });

  /** An emptied form keeps the fields of the condition that was chosen last. */
  protected readonly shownCondition = linkedSignal<
    WeatherCondition | undefined,
    WeatherCondition | undefined
  >({
    // If wind speed was chosen and the form is then emptied, the source gives undefined and the
    // previous value, wind speed, stands. Before the first choice both are undefined.
    source: () => chosenCondition(this.weather.form()),
    computation: (chosen, previous) => chosen ?? previous?.value,
  });

  /** A tap on the section that is shown empties its form, too. */
  protected show(section: 'weather' | 'device'): void {
    this.section.set(section);
    // Both forms are emptied, so nothing typed in one section waits unseen behind the other.
    this.weather.reset();
    this.device.reset();
  }

  private actionsOf<Form extends object>(editor: RuleEditor<Form>): Signal<RuleAction[]> {
    const { add_restrain, modify_restrain, del_restrain } = this.uis;
    return editor.actions(add_restrain, modify_restrain, del_restrain);
  }

  protected type({ field }: WeatherLimit, text: string): void {
    // The limit names its own form field, so the two wind conditions keep separate texts although
    // they share their stored keys.
    this.weather.change({ [field]: text });
  }
}
