/*
 * Edits one keep-warm or cooling plan as a working copy and writes it to the configuration only on
 * submit. The id in the query picks a stored plan; without one the form starts from the edition's
 * new plan. Fields change through the entry form, while PlanLevels puts switch codes into the same
 * plan signal and is registered as an inner form. Submitting therefore stores the open panel
 * first, then lets the edition's policy check the plan, and only then writes it.
 */
import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { EntryForm, OpenForms } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { OutputSelectorComponent } from '@core/ui/output-selector.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TickComponent } from '@core/ui/tick.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { hot_cool_config } from './hot-cool-config.texts';
import {
  HotCoolPlan,
  PLAN_POLICIES,
  STEP_KEYS,
  newPlan,
  readPlan,
  writePlan,
} from './hot-cool-plan';
import { PlanLevels } from './plan-levels';
import { stepFields } from './step-fields';

/** One plan against cold or heat: level after level, what the outputs do. It is stored on submit. */
@Component({
  selector: 'app-hot-cool-config',
  imports: [
    ConfigNoticeComponent,
    InputFieldComponent,
    IonButton,
    IonContent,
    IonFooter,
    NamingNoticeComponent,
    OutputSelectorComponent,
    PageHeaderComponent,
    PhraseFieldComponent,
    RuleActionsComponent,
    RuleListComponent,
    TickComponent,
  ],
  providers: [CONFIG_PAGE],
  templateUrl: './hot-cool-config.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class HotCoolConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);

  protected readonly uis = textsOf(hot_cool_config);
  protected readonly none = textsOf(common).none;
  private readonly policy = PLAN_POLICIES[this.store.edition];

  private readonly forms = new OpenForms();
  /**
   * The level panel is an inner form through `forms`, filled in the constructor. read() uses the
   * store, the page and the policy, so these are declared above.
   */
  private readonly typed = new EntryForm(() => this.read(), { inner: this.forms });
  protected readonly plan = this.typed.fields;
  /**
   * Only the pro policy lists chgtemp among its numbers. For standard the list stays empty, and
   * writePlan() leaves stored step values as they are.
   */
  protected readonly steps = computed(() =>
    this.policy.numbers.includes('chgtemp') ? stepFields(this.plan().isWarm, STEP_KEYS) : [],
  );
  /**
   * It gets the signal itself, not its value, so that codes from the panel land in the plan that
   * save() reads. Its fields call inject(), which works here because a field initializer runs in
   * the injection context.
   */
  protected readonly levels = new PlanLevels(this.plan);
  /** Cooling plans need these times as well: a refusal shows where to enter them. */
  private readonly lacksSeconds = signal(false);
  /**
   * Nothing resets lacksSeconds, so after one refusal over the seconds a cooling plan keeps
   * showing these fields.
   */
  protected readonly showsHumidity = computed(() => this.plan().isWarm || this.lacksSeconds());

  private readonly panel = viewChild<ElementRef<HTMLElement>>('panel');

  protected readonly submit: readonly RuleAction[] = [
    { text: this.uis.submit, run: () => this.save() },
  ];
  protected readonly levelActions = computed<readonly RuleAction[]>(() => {
    // There is one code against humid air, and no list to move it in.
    const disabled = this.levels.mode() === 'humidity';
    return [
      { text: this.uis.add, run: () => this.levels.add() },
      { text: this.uis.del, run: () => this.levels.delete(), disabled, isDanger: true },
      { text: this.uis.upd, run: () => this.levels.update() },
    ];
  });
  protected readonly moves = computed<readonly RuleAction[]>(() => {
    const disabled = this.levels.mode() === 'humidity';
    return [
      {
        text: this.uis.up,
        run: () => this.levels.move(-1),
        isRepeated: true,
        disabled,
        isMain: false,
      },
      { text: this.uis.down, run: () => this.levels.move(1), isRepeated: true, disabled },
    ];
  });

  constructor() {
    this.forms.add(this.levels);
    // On a phone it opens below the screen.
    afterRenderEffect(() => this.panel()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  protected change<K extends keyof HotCoolPlan>(key: K, value: HotCoolPlan[K]): void {
    this.typed.change({ [key]: value });
  }

  private read(): HotCoolPlan {
    // A missing id becomes 0 and a non-numeric one NaN. Both are falsy and lead to a new plan,
    // which takes no number from a stored one since plans count from 1.
    const id = Number(this.page.query().get('id'));
    return id ? readPlan(this.store, id, this.policy) : newPlan(this.policy);
  }

  private save(): void {
    // This has to come before the plan is read: storing the open panel replaces the value of the
    // plan signal, and a plan taken earlier would lack the code last typed.
    if (!this.forms.store()) return;
    const plan = this.plan();
    const fault = this.policy.faultOf(plan, this.typed.before());
    if (fault) {
      // A fault carries no code, only its texts, so it is recognised by its wording. That holds
      // because both policies take it from the same entry.
      if (fault[1] === this.uis.wrongSeconds) this.lacksSeconds.set(true);
      return void this.message.mention(...fault);
    }
    // If saving does not go through, it ends before markSaved(), and no success is announced.
    if (!this.page.save((draft) => writePlan(draft, plan, this.policy))) return;
    this.typed.markSaved();
    void this.message.toast(this.uis.saved);
  }
}
