import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { ConfigNoticeComponent } from '../config-notice.component';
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
  { value: 'temperature', text: '强制升降温' },
  { value: 'ventilation', text: '通风' },
  { value: 'airCondition', text: '空调/热泵' },
  { value: 'heating', text: '加温' },
] as const;

type Tab = (typeof TABS)[number]['value'];

/** What a greenhouse with a pro controller does at each hour of the day. */
@Component({
  selector: 'app-pro-temperature-config',
  imports: [
    AirConditionComponent,
    ConfigNoticeComponent,
    HeatingComponent,
    IonButton,
    IonContent,
    IonFooter,
    TabsComponent,
    MovePeriodComponent,
    NamingNoticeComponent,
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
  readonly periods = inject(PeriodEditor);

  protected readonly uis = textsOf(auto_temperature);
  private readonly ventilation = viewChild(VentilationComponent);
  private readonly ruleActions = this.periods.rules.actions(
    this.uis.add_temp,
    this.uis.modify_temp,
    this.uis.del_temp,
  );
  /** What the tabs have at the foot of the page, within reach. */
  private readonly tabActions = computed<Partial<Record<Tab, readonly RuleAction[]>>>(() => ({
    temperature: this.ruleActions(),
    ventilation: [{ text: '保存通风设置', run: () => this.ventilation()?.save() }],
  }));
  protected readonly tabs = TABS;
  protected readonly tab = this.page.perDevice<Tab>(() => 'temperature');
  /** Those that were shown. They stay: they hold what is typed. A slow phone takes long to draw all of them. */
  protected readonly drawn = linkedSignal<Tab, ReadonlySet<Tab>>({
    source: this.tab,
    computation: (tab, previous) => new Set(previous?.value).add(tab),
  });
  protected readonly actions = computed(() => this.tabActions()[this.tab()]);
}
