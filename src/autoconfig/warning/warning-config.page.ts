import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Choice, ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { RuleActionsComponent } from '../rule-actions.component';
import { RuleListComponent } from '../rule-list.component';
import { ConfigDraft, ConfigStore } from '../store/config-store';
import { AlarmRule, EMPTY_RULE, blockFault, readRules, refusal, writeRule } from './alarm-rules';
import { auto_warning, level_words, symbol_words, type_words } from './warning-config.texts';

const NOTICE = '提示';
const UNITS = ['℃', '%', 'lux'];

/** When the controller warns: one rule for each quantity, daily window and level. */
@Component({
  selector: 'app-warning-config',
  imports: [
    IonContent,
    ChoiceComponent,
    InputFieldComponent,
    PageHeaderComponent,
    RadioChoiceComponent,
    RuleActionsComponent,
    RuleListComponent,
    TimeFieldComponent,
  ],
  templateUrl: './warning-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './warning-config.page.scss'],
  providers: [CONFIG_PAGE],
})
export class WarningConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(auto_warning);
  protected readonly typeWords = textsOf(type_words);
  protected readonly types = this.codes('temperature', 'wet', 'light');
  protected readonly levels = this.codes('remind', 'alarm', 'error');
  protected readonly symbols = this.codes('big', 'small');

  private readonly stored = computed(() => readRules(this.store));
  private readonly fault = computed(() => blockFault(this.store.edition, this.stored()));
  protected readonly rules = computed(() => (this.fault() ? [] : this.stored()));
  protected readonly rows = computed(() =>
    this.rules().map(({ type, start, end }, i) => ({
      entry: i + 1,
      columns: [this.typeWords[type] ?? '', start, end],
    })),
  );
  protected readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  protected readonly form = this.page.perDevice(() => EMPTY_RULE);

  protected readonly unit = computed(() => UNITS[Number(this.form().type || NaN)] ?? '');
  protected readonly summary = computed(() => {
    const { from, to, timeRange, will } = this.uis;
    const { type, level, symbol, start, end, value } = this.form();
    const window = [from, start, to, end, timeRange].join(' ');
    const alarm = [
      this.typeWords[type],
      textsOf(symbol_words)[symbol],
      value,
      this.unit(),
      will,
      textsOf(level_words)[level],
    ];
    return `${window}\n${alarm.join(' ')}`;
  });

  ionViewWillEnter(): void {
    this.page.enter();
    this.reportFault();
  }

  protected fill(change: Partial<AlarmRule>): void {
    this.form.update((form) => ({ ...form, ...change }));
  }

  protected itemClick(entry: number): void {
    this.selected.set(entry);
    this.form.set(this.rules()[entry - 1] ?? EMPTY_RULE);
  }

  protected addAlarm(): void {
    if (this.reportFault()) return;
    const rule = this.form();
    const refused = refusal(this.store.edition, 'add', rule, this.rules());
    if (refused) return void this.message.mention(NOTICE, refused);
    const number = this.rules().length + 1;
    this.edit('添加失败', '添加警告成功！', (draft) => {
      draft.set('warn.size', number);
      writeRule(draft, number, rule);
    });
  }

  protected changeAlarm(): void {
    if (this.reportFault()) return;
    const entry = this.selected();
    if (entry === undefined) return void this.message.mention(NOTICE, '请选择要修改的配置项');
    const rule = this.form();
    const refused = refusal(this.store.edition, 'change', rule, this.rules());
    if (refused) return void this.message.mention(NOTICE, refused);
    this.edit('修改失败', '修改完成！', (draft) => writeRule(draft, entry, rule));
  }

  protected deleteAlarm(): void {
    if (this.reportFault()) return;
    const entry = this.selected();
    if (entry === undefined) return void this.message.mention(NOTICE, '请选择要删除的配置项');
    this.edit('删除失败', '删除完成！', (draft) => draft.removeItem('warn.', entry));
  }

  /** The stored codes count from 0. */
  private codes(...texts: (keyof typeof auto_warning)[]): Choice[] {
    return texts.map((text, code) => ({ value: String(code), text: this.uis[text] }));
  }

  private edit(failed: string, done: string, change: (draft: ConfigDraft) => void): void {
    if (!this.page.save(change, failed)) return;
    this.selected.set(undefined);
    this.form.set(EMPTY_RULE);
    void this.message.mention(NOTICE, done);
  }

  /** A block that cannot be read whole is not written over. */
  private reportFault(): boolean {
    const fault = this.fault();
    if (fault) void this.message.mention('配置错误', fault);
    return !!fault;
  }
}
