/*
 * Shows the start temperature and stop frequency of the selected period's fan and saves them on
 * request. The settings helper is given one function to read a period and one to write it, and
 * returns the edit signal behind the fields and the save behind the button. Writing checks the
 * input first, then hands the page a draft change for the period's block.
 */
import { Component, inject, output } from '@angular/core';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { ConfigPage } from '../../config-page';
import { ConfigStore } from '../../store/config-store';
import { PeriodEditor } from '../period-editor';
import { periodBlock } from '../periods';
import { auto_temperature } from '../temperature-config.texts';
import {
  FrequencyFan,
  frequencyFanFault,
  readFrequencyFan,
  writeFrequencyFan,
} from './frequency-fan';
import { savedSettings } from './per-opening';
import { PANEL_POLICIES } from './policies';

/** The selected period's fan with a variable speed. */
@Component({
  selector: 'app-frequency-fan',
  imports: [PhraseFieldComponent, RuleActionsComponent],
  template: `
    <section class="card">
      <h2>变频风机设置</h2>
      <app-phrase-field
        [before]="uis.start_temp"
        after="℃"
        [value]="edit().start_temp"
        (typed)="edit.set({ ...edit(), start_temp: $event })"
      />
      <app-phrase-field
        [before]="uis.stop_frequency + ':'"
        after="Hz"
        [value]="edit().stop_frequency"
        (typed)="edit.set({ ...edit(), stop_frequency: $event })"
      />
      <app-rule-actions [actions]="actions" />
    </section>
  `,
  styleUrl: './panels.scss',
})
export class FrequencyFanComponent {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly periods = inject(PeriodEditor);
  private readonly message = inject(AlertToastPresenter);
  /**
   * Field initializers run in order, so the store has to be injected above this line.
   */
  private readonly policy = PANEL_POLICIES[this.store.edition];

  readonly closed = output();

  protected readonly uis = textsOf(auto_temperature);
  /**
   * The arrow functions look up the store and write when called, so the helper decides when to
   * read or save.
   */
  private readonly settings = savedSettings(
    (period) => readFrequencyFan(this.store, period),
    (edit) => this.write(edit),
  );
  protected readonly edit = this.settings.edit;
  protected readonly actions = [
    { text: '确定', run: this.settings.save },
    { text: textsOf(common).close, run: () => this.closed.emit() },
  ];

  /**
   * Returns true only if the values reached the page's draft. A fault is reported with its reason,
   * while a missing period just ends the attempt.
   */
  private write(edit: FrequencyFan): boolean {
    const period = this.periods.selected();
    const fault = frequencyFanFault(edit);
    if (fault !== undefined) void this.message.mention('输入错误', fault);
    if (fault !== undefined || period === undefined) return false;
    const block = periodBlock(period);
    // Must come before the confirmation, which would otherwise appear for a change that the page
    // refused.
    if (!this.page.save((draft) => writeFrequencyFan(draft, block, edit))) return false;
    // Only an edition whose policy has a text for it confirms the saving.
    if (this.policy.fanSaved) void this.message.toast(this.policy.fanSaved);
    return true;
  }
}
