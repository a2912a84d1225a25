import { Component, computed, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { textsOf } from '@core/i18n/language';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ControlModes } from './control-modes';
import { MovePeriodComponent } from './move-period.component';
import { AirConditionComponent } from './panels/air-condition.component';
import { HeatingComponent } from './panels/heating.component';
import { VentilationComponent } from './panels/ventilation.component';
import { PeriodEditor } from './period-editor';
import { PeriodRulesComponent } from './period-rules.component';
import { auto_temperature } from './temperature-config.texts';
import { TimePanelComponent } from './time-panel.component';

const TABS = [
  { name: 'temperature', text: '强制升降温' },
  { name: 'ventilation', text: '通风' },
  { name: 'airCondition', text: '空调/热泵' },
  { name: 'heating', text: '加温' },
] as const;

type Tab = (typeof TABS)[number]['name'];

/** What a greenhouse with a pro controller does at each hour of the day. */
@Component({
  selector: 'app-pro-temperature-config',
  imports: [
    AirConditionComponent,
    HeatingComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonSegment,
    IonSegmentButton,
    MovePeriodComponent,
    PageHeaderComponent,
    PeriodRulesComponent,
    RuleActionsComponent,
    RuleListComponent,
    TimePanelComponent,
    VentilationComponent,
  ],
  providers: [CONFIG_PAGE, ControlModes, PeriodEditor],
  templateUrl: './pro-temperature-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './temperature-config.page.scss'],
})
export class ProTemperatureConfigPage {
  protected readonly page = inject(ConfigPage);
  protected readonly periods = inject(PeriodEditor);

  protected readonly uis = textsOf(auto_temperature);
  private readonly ventilation = viewChild.required(VentilationComponent);
  /** What the tabs have at the foot of the page, within reach. */
  private readonly tabActions: Partial<Record<Tab, readonly RuleAction[]>> = {
    temperature: this.periods.rules.actions(
      this.uis.add_temp,
      this.uis.modify_temp,
      this.uis.del_temp,
    ),
    ventilation: [{ text: '保存通风设置', run: () => this.ventilation().save() }],
  };
  protected readonly tabs = TABS;
  protected readonly tab = this.page.perDevice<Tab>(() => 'temperature');
  protected readonly actions = computed(() => this.tabActions[this.tab()]);
}
