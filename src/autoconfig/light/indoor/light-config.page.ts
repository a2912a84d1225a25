/*
 * Lets the user edit the general settings and the rules for nets that follow the indoor light, on
 * two tabs. Settings are held as typed and reach the store on submit, while the switch for the
 * light control is stored at once. Rules go through their own editor, which a submit runs first if
 * it holds unsaved input. Checks and stored keys come from the settings and rules functions,
 * steered by the policy of the store's edition.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Choice, ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TickComponent } from '@core/ui/tick.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { ConfigNoticeComponent } from '../../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../../config-page';
import { ConfigStore } from '../../store/config-store';
import { auto_light } from './light-config.texts';
import { damagedRule, lightRuleEditor } from './light-rules';
import {
  LightSettings,
  readSettings,
  settingsFault,
  writeSettings,
  writeSwitch,
} from './light-settings';
import { POLICIES } from './policies';

/** How the nets follow the light inside the house. */
@Component({
  selector: 'app-light-config',
  imports: [
    IonContent,
    IonFooter,
    TabsComponent,
    ChoiceComponent,
    ConfigNoticeComponent,
    InputFieldComponent,
    NamingNoticeComponent,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
    TickComponent,
    TimeFieldComponent,
  ],
  providers: [CONFIG_PAGE],
  templateUrl: './light-config.page.html',
  styleUrl: '../../../core/ui/cards.scss',
})
export class LightConfigPage {
  protected readonly page = inject(ConfigPage);
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);

  /**
   * Fixed once for the life of the page, from the edition the store has when the page is built.
   */
  protected readonly policy = POLICIES[this.store.edition];
  protected readonly uis = textsOf(auto_light);
  protected readonly none = textsOf(common).none;
  protected readonly operations: Choice<LightSettings['netName']>[] = [
    { value: '0', text: this.uis.outFirst },
    { value: '1', text: this.uis.inoutAll },
  ];

  protected readonly sections = [
    { value: 'basic', text: '基础设置' },
    { value: 'rules', text: '参数设置' },
  ] as const;
  protected readonly section = this.page.perDevice<'basic' | 'rules'>(() => 'basic');
  /** As typed: stored on submit, but for the switch. */
  private readonly typed = new EntryForm(() => readSettings(this.store));
  protected readonly settings = this.typed.fields;
  protected readonly editor = lightRuleEditor();
  protected readonly actions = this.editor.actions(
    this.uis.addRule,
    this.uis.changeRule,
    this.uis.deleteRule,
  );
  protected readonly submitting = [{ text: this.uis.modify, run: () => this.submit() }];

  constructor() {
    this.page.whenOpened(() => {
      // Only an edition whose policy asks for it looks for damage; elsewhere a damaged rule just
      // shows empty columns.
      const damaged = this.policy.namesDamaged ? damagedRule(this.store) : undefined;
      if (damaged !== undefined) void this.message.mention('配置错误', damaged);
    });
  }

  protected change(part: Partial<LightSettings>): void {
    this.typed.change(part);
  }

  /**
   * Stores the switch without the other fields, which may still be half typed or invalid.
   */
  protected switchLight(startLight: boolean): void {
    this.change({ startLight });
    if (this.page.save((draft) => writeSwitch(draft, startLight, this.policy))) {
      // The saved state takes over the switch alone, so the switch no longer counts as a change
      // while other typed fields still do. When the save fails, the switch stays an unsaved
      // change.
      this.typed.before.update((settings) => ({ ...settings, startLight }));
    }
  }

  private submit(): void {
    // A rule still being typed is stored before anything else; if it is refused, the settings are
    // not stored either.
    if (this.editor.isChanged() && !this.editor.store()) {
      // What is wrong may stand on the other tab.
      this.section.set('rules');
      return;
    }
    const settings = this.settings();
    // The count is read only now, so that a rule stored a moment ago counts. Without it, the first
    // rule of an empty list would still lead to the message that rules are missing.
    const fault = settingsFault(settings, this.store.count('rule.3.group.'), this.policy);
    if (fault !== undefined) return void this.message.mention('提示', fault);
    // Nothing is marked as saved, and no success is told, unless the save went through.
    if (!this.page.save((draft) => writeSettings(draft, settings, this.policy))) return;
    // Where the switch alone is stored, all else is still only typed.
    if (settings.startLight || this.policy.storesWhenOff) this.typed.markSaved();
    void this.message.mention('成功', '已经成功写入内存，请到上一级完成提交起效');
  }
}
