/*
 * Lists the alarm rules of the configuration in the store and lets the user add, change and delete
 * them. The rules are derived from the store; a fault found in them empties the list and is handed
 * to the editor as its hindrance. The editor works through callbacks that read a rule, check it
 * and write it to a draft, and its form feeds the unit and the summary sentence.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Choice, ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { placeItem } from '../list-items';
import { RuleEditor } from '../rule-editor';
import { ConfigStore } from '../store/config-store';
import { AlarmRule, EMPTY_RULE, blockFault, readRules, refusal, writeRule } from './alarm-rules';
import { auto_warning, level_words, symbol_words, type_words } from './warning-config.texts';

const NOTICE = '提示';
/**
 * Indexed by the type code of a rule, so the order must stay temperature, humidity, light.
 */
const UNITS = ['℃', '%', 'lux'];

/** When the controller warns: one rule for each quantity, daily window and level. */
@Component({
  selector: 'app-warning-config',
  imports: [
    IonContent,
    IonFooter,
    ChoiceComponent,
    ConfigNoticeComponent,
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

  /**
   * Must stay above the three lists of choices: field initializers run in order, and codes() reads
   * these texts.
   */
  protected readonly uis = textsOf(auto_warning);
  protected readonly none = textsOf(common).none;
  protected readonly typeWords = textsOf(type_words);
  protected readonly types = this.codes('temperature', 'wet', 'light');
  protected readonly levels = this.codes('remind', 'alarm', 'error');
  protected readonly symbols = this.codes('big', 'small');

  private readonly stored = computed(() => readRules(this.store));
  private readonly fault = computed(() => blockFault(this.store.edition, this.stored()));
  /**
   * Empty while there is a fault, so that no row can be picked from a block that is not whole. In
   * the standard edition blockFault answers undefined, and rules with gaps are still listed.
   */
  private readonly rules = computed(() => (this.fault() ? [] : this.stored()));

  protected readonly editor = new RuleEditor<AlarmRule>({
    empty: EMPTY_RULE,
    // Entries count from 1, like the blocks in the store: the rule at index 0 is entry 1, is read
    // from index 0 again and is written to "warn.1.".
    rows: () =>
      this.rules().map(({ type, start, end }, i) => ({
        entry: i + 1,
        columns: [this.typeWords[type] ?? '', start, end],
      })),
    read: (entry) => this.rules()[entry - 1] ?? EMPTY_RULE,
    hindrance: () => this.faultNotice(),
    // A rule without an entry is a new one. The difference matters because only adding refuses
    // duplicates: on a change, the list still holds the rule being replaced, which would match
    // itself if just the threshold were altered.
    fault: (rule, entry) => {
      const action = entry === undefined ? 'add' : 'change';
      const refused = refusal(this.store.edition, action, rule, this.rules());
      return refused === undefined ? undefined : [NOTICE, refused];
    },
    add: (draft, rule) => writeRule(draft, placeItem(draft, 'warn.'), rule),
    modify: (draft, rule, entry) => writeRule(draft, `warn.${entry}.`, rule),
    delete: (draft, entry) => draft.removeItem('warn.', entry),
    texts: {
      add: { failed: '添加失败', done: [NOTICE, '添加警告成功！'] },
      modify: {
        noneSelected: [NOTICE, '请选择要修改的配置项'],
        failed: '修改失败',
        done: [NOTICE, '修改完成！'],
      },
      delete: {
        noneSelected: [NOTICE, '请选择要删除的配置项'],
        failed: '删除失败',
        done: [NOTICE, '删除完成！'],
      },
    },
  });
  protected readonly form = this.editor.form;
  protected readonly actions = this.editor.actions(
    this.uis.addAlarm,
    this.uis.changeAlarm,
    this.uis.deleteAlarm,
  );

  /**
   * Number('') is 0 and would show ℃ before a type is chosen; NaN finds no unit, so the text stays
   * empty.
   */
  protected readonly unit = computed(() => UNITS[Number(this.form().type || NaN)] ?? '');
  /**
   * In English, a rule of type 0, symbol 0, level 1 from 08:00 to 09:00 with 25.5 gives "from
   * 08:00 to 09:00 in the time" and, on the next line, "temperature more than 25.5 ℃ Will alarm".
   * Words that are undefined join as empty text, so a half-filled form leaves gaps.
   */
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

  constructor() {
    // The fault is read inside the callback, so it is the one present at opening and not at
    // construction.
    this.page.whenOpened(() => {
      const notice = this.faultNotice();
      if (notice) void this.message.mention(...notice);
    });
  }

  /** The stored codes count from 0. */
  private codes(...texts: (keyof typeof auto_warning)[]): Choice[] {
    // The position becomes the stored code, so the order of the arguments is data: with 'wet'
    // before 'temperature', humidity would be saved as 0.
    return texts.map((text, code) => ({ value: String(code), text: this.uis[text] }));
  }

  /** A block that cannot be read whole is not written over. */
  private faultNotice(): readonly [string, string] | undefined {
    const fault = this.fault();
    return fault === undefined ? undefined : ['配置错误', fault];
  }
}
