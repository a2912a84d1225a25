import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { ChoiceComponent } from '@core/ui/choice.component';
import { OutputSelectorComponent } from '@core/ui/output-selector.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ControlMode, ControlModes } from './control-modes';
import { MovePeriodComponent } from './move-period.component';
import { AirConditionComponent } from './panels/air-condition.component';
import { PidVentilationComponent } from './panels/pid-ventilation.component';
import { SimpleVentilationComponent } from './panels/simple-ventilation.component';
import { PeriodEditor } from './period-editor';
import { RuleValuesComponent } from './rule-values.component';
import { auto_temperature } from './temperature-config.texts';
import { TimePanelComponent } from './time-panel.component';

const MODES: readonly { value: ControlMode; text: string }[] = [
  { value: '0', text: '强制升降温' },
  { value: '1', text: '幕布PID通风' },
  { value: '2', text: '幕布精简通风' },
];

/** What a greenhouse with a standard controller does at each hour of the day. */
@Component({
  selector: 'app-temperature-config',
  imports: [
    AirConditionComponent,
    ChoiceComponent,
    IonButton,
    IonContent,
    IonFooter,
    MovePeriodComponent,
    OutputSelectorComponent,
    PageHeaderComponent,
    PidVentilationComponent,
    RuleActionsComponent,
    RuleListComponent,
    RuleValuesComponent,
    SimpleVentilationComponent,
    TimePanelComponent,
  ],
  providers: [CONFIG_PAGE, ControlModes, PeriodEditor],
  templateUrl: './temperature-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './temperature-config.page.scss'],
})
export class TemperatureConfigPage {
  protected readonly page = inject(ConfigPage);
  protected readonly periods = inject(PeriodEditor);
  protected readonly rules = this.periods.rules;
  protected readonly control = inject(ControlModes);

  protected readonly uis = textsOf(auto_temperature);
  protected readonly modes = MODES;
  /** The open period stands alone above its rules. */
  protected readonly rows = computed(() =>
    this.periods
      .rows()
      .filter(({ entry }) => !this.periods.isOpen() || entry === this.periods.selected()),
  );
  protected readonly actions = this.rules.actions(
    this.uis.add_temp,
    this.uis.modify_temp,
    this.uis.del_temp,
  );
}
