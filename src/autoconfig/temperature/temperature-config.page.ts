import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ControlModes } from './control-modes';
import { MovePeriodComponent } from './move-period.component';
import { AirConditionComponent } from './panels/air-condition.component';
import { PeriodEditor } from './period-editor';
import { PeriodRulesComponent } from './period-rules.component';
import { auto_temperature } from './temperature-config.texts';
import { TimePanelComponent } from './time-panel.component';

/** What a greenhouse with a standard controller does at each hour of the day. */
@Component({
  selector: 'app-temperature-config',
  imports: [
    AirConditionComponent,
    ConfigNoticeComponent,
    IonButton,
    IonContent,
    IonFooter,
    MovePeriodComponent,
    NamingNoticeComponent,
    PageHeaderComponent,
    PeriodRulesComponent,
    RuleActionsComponent,
    RuleListComponent,
    TimePanelComponent,
  ],
  providers: [CONFIG_PAGE, ControlModes, PeriodEditor],
  templateUrl: './temperature-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './temperature-config.page.scss'],
})
export class TemperatureConfigPage {
  protected readonly page = inject(ConfigPage);
  readonly periods = inject(PeriodEditor);
  protected readonly control = inject(ControlModes);

  protected readonly uis = textsOf(auto_temperature);
  /** The open period stands alone above its rules. */
  protected readonly rows = computed(() =>
    this.periods
      .rows()
      .filter(({ entry }) => !this.periods.isOpen() || entry === this.periods.selected()),
  );
  protected readonly actions = this.periods.rules.actions(
    this.uis.add_temp,
    this.uis.modify_temp,
    this.uis.del_temp,
  );
}
