import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ProgrammePlans } from './programme-plans';
import { ListKind, VENTILATION, isSamePlan } from './programme-records';
import { programme } from './programme.texts';
import { NOT_STORED } from './time-points';
import { UNNAMED_DEVICE } from './unnamed-device';

interface KindRow {
  readonly kind: ListKind;
  readonly text: string;
  /** A number that the user types and the words around it */
  readonly numbers: readonly { field: string; before: string; after: string }[];
}

function kindRow(kind: ListKind, text: string, step: string, fields: readonly string[]): KindRow {
  const [stepField = '', cancelField = '', keepField = ''] = fields;
  return {
    kind,
    text,
    numbers: [
      { field: stepField, before: step, after: '度,升一级' },
      { field: cancelField, before: '回差', after: '度' },
      { field: keepField, before: '最小维持时间', after: '分钟' },
    ],
  };
}

/** One point of the day's temperature curve and the plans that hold from then on. */
@Component({
  selector: 'app-programme',
  imports: [
    InputFieldComponent,
    IonButton,
    IonContent,
    IonFooter,
    PageHeaderComponent,
    PhraseFieldComponent,
    RuleActionsComponent,
    RuleListComponent,
    TimeFieldComponent,
  ],
  providers: [CONFIG_PAGE, ProgrammePlans],
  templateUrl: './programme.page.html',
  styleUrls: ['../../core/ui/cards.scss', './programme.page.scss'],
})
export class ProgrammePage {
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);
  protected readonly plans = inject(ProgrammePlans);

  protected readonly uis = textsOf(programme);
  protected readonly unnamed = UNNAMED_DEVICE;
  protected readonly startTime = this.page.perDevice(() => '00:00');
  /** Texts as typed, by their fields */
  protected readonly values = this.page.perDevice<Readonly<Record<string, string>>>(() => ({}));

  private readonly layer = viewChild<ElementRef<HTMLElement>>('layer');

  protected readonly targets = [
    { field: 'stdtemp', label: `${this.uis.standard}(℃):` },
    { field: 'mintemp', label: `${this.uis.min}(℃):` },
    { field: 'maxtemp', label: `${this.uis.max}(℃):` },
    { field: 'stdHumility', label: `${this.uis.stdhumility}(%):` },
    { field: 'lowHumility', label: `${this.uis.low}(%):` },
    { field: 'highHumility', label: `${this.uis.high}(%):` },
  ];
  protected readonly kinds: readonly KindRow[] = [
    kindRow(0, this.uis.keepWarm, '每减少', ['warmReduceTemp', 'warmCancelTemp', 'warmkeepTime']),
    kindRow(2, this.uis.ventilate, '每增加', ['ventAddTemp', 'ventCancelTemp', 'ventkeepTime']),
    kindRow(1, this.uis.cooling, '每增加', ['coolAddTemp', 'coolCancelTemp', 'coolkeepTime']),
  ];

  protected readonly planRows = computed(() =>
    this.plans.listed().map(({ id, name }) => ({ entry: id, columns: [name] })),
  );
  protected readonly chosenPlan = computed(() =>
    this.plans.listed().find((plan) => isSamePlan(plan, this.plans.plan())),
  );
  protected readonly setRows = computed(() =>
    this.plans.sets().map(({ setId, name, actionDelay }) => ({
      entry: setId,
      columns: [`${name ?? ''},延时${actionDelay ?? ''}分钟`],
    })),
  );

  protected readonly planActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.add, run: () => this.edit({ method: '1' }) },
    { text: '修改', run: () => this.revise() },
    ...(this.plans.kind() === VENTILATION
      ? [{ text: '查看', run: () => this.plans.showSets() }]
      : []),
    { text: this.uis.delete, run: () => this.plans.takeOffList(), isDanger: true },
  ]);
  protected readonly planEnd: readonly RuleAction[] = [
    { text: '取消', run: () => this.plans.closePlans(), isMain: false },
    { text: this.uis.save, run: () => this.plans.save(), isMain: true },
  ];
  protected readonly setActions: readonly RuleAction[] = [
    { text: this.uis.add, run: () => this.page.forward('add-programme') },
    { text: this.uis.delete, run: () => this.plans.deleteSet(), isDanger: true },
  ];
  protected readonly setEnd: readonly RuleAction[] = [
    { text: '上移', run: () => this.plans.move(-1), isMain: false },
    { text: '下移', run: () => this.plans.move(1) },
    { text: '保存设置', run: () => this.plans.save(), isMain: true },
  ];
  /** Controllers have no place for a time point yet. */
  protected readonly actions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => void this.message.toast(NOT_STORED) },
    { text: this.uis.del_time, run: () => void this.message.toast(NOT_STORED), isDanger: true },
  ];

  constructor() {
    this.page.whenOpened(() => this.plans.arrive(this.page.query().get('returnIndex')));
    // On a phone it opens below the screen.
    afterRenderEffect(() => this.layer()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  protected type(field: string, text: string): void {
    this.values.update((values) => ({ ...values, [field]: text }));
  }

  protected choose(id: number): void {
    const plan = this.plans.listed().find((one) => one.id === id);
    if (plan) this.plans.choose(plan);
  }

  private revise(): void {
    const plan = this.plans.plan();
    if (plan) this.edit({ id: plan.id });
  }

  private edit(which: { method: string } | { id: number }): void {
    this.plans.closePlans();
    this.page.forward('hot-cool-config', which);
  }
}
