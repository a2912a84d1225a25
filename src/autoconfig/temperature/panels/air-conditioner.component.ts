/*
 * Edits the air conditioner settings of the selected period and saves them. The form changes the
 * edit signal, which is filled from the store; saving checks its value, writes it to a draft
 * through the page and reports back whether that worked. Closing is left to the parent, which is
 * told by the closed output.
 */
import { Component, inject, output } from '@angular/core';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { AC_MODES, WIND_SPEEDS, numbered } from '../../air-conditioner-codes';
import { ConfigPage } from '../../config-page';
import { ConfigStore } from '../../store/config-store';
import { PeriodEditor } from '../period-editor';
import { periodBlock } from '../periods';
import {
  AirConditioner,
  COMPARISONS,
  RUN_MODES,
  airConditionerFault,
  readAirConditioner,
  withMode,
  withStartCondition,
  withStopCondition,
  writeAirConditioner,
} from './air-conditioner';
import { savedSettings } from './per-opening';
import { PANEL_POLICIES } from './policies';

/** How the selected period drives the air conditioner. */
@Component({
  selector: 'app-air-conditioner',
  imports: [ChoiceComponent, InputFieldComponent, PhraseFieldComponent, RuleActionsComponent],
  templateUrl: './air-conditioner.component.html',
  styleUrl: './panels.scss',
})
export class AirConditionerComponent {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly periods = inject(PeriodEditor);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = PANEL_POLICIES[this.store.edition];

  readonly closed = output();

  protected readonly runModes = numbered(RUN_MODES);
  protected readonly modes = numbered(AC_MODES);
  protected readonly windSpeeds = numbered(WIND_SPEEDS);
  protected readonly comparisons = numbered(COMPARISONS);
  /**
   * A template reaches only the members of its class, so these imported functions are put here for
   * it.
   */
  protected readonly withMode = withMode;
  protected readonly withStartCondition = withStartCondition;
  protected readonly withStopCondition = withStopCondition;

  /**
   * Has to stand before edit and actions, whose initial values are taken from it.
   */
  private readonly settings = savedSettings(
    (period) => readAirConditioner(this.store, period),
    (edit) => this.write(edit),
  );
  protected readonly edit = this.settings.edit;
  protected readonly actions = [
    { text: '保存', run: this.settings.save },
    { text: '关闭', run: () => this.closed.emit() },
  ];

  protected change(part: Partial<AirConditioner>): void {
    // A new object is needed, as a signal by default takes the same object for no change.
    this.edit.update((edit) => ({ ...edit, ...part }));
  }

  private write(edit: AirConditioner): boolean {
    const period = this.periods.selected();
    const fault = airConditionerFault(edit, this.policy);
    if (fault !== undefined) void this.message.toast(fault);
    // A missing period stops the save without a message; a fault has shown its own just above.
    if (fault !== undefined || period === undefined) return false;
    const block = periodBlock(period);
    // When the page does not save, the panel stays open and no message comes from here.
    if (!this.page.save((draft) => writeAirConditioner(draft, block, edit, this.policy))) {
      return false;
    }
    // Run mode '0' closes the panel only after the save has worked, so a failed one keeps the form
    // in view.
    if (edit.irac_how_run === '0') this.closed.emit();
    void this.message.toast('保存成功,请返回上一级提交到设备生效');
    return true;
  }
}
