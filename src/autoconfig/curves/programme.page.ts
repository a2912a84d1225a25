/*
 * Shows the programme editor: targets for temperature and humidity, switching steps for three
 * kinds of plan, and lists for picking plans and curtain sets. ProgrammePlans, provided with the
 * component, holds the lists and the choices; computed signals here turn them into rows and
 * buttons, and the handlers pass clicks back to it. Typed texts are kept apart from that, in
 * `typed`. Plans and curtains are composed on other pages, to which `edit` and `setActions` lead,
 * and `plans.arrive` takes in their results when this page is opened.
 */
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
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ProgrammePlans } from './programme-plans';
import { VENTILATION } from './programme-records';
import { programme } from './programme.texts';
import { stepFields } from './step-fields';
import { UNNAMED_DEVICE } from './unnamed-device';

/** One point of the day's temperature curve and the plans that hold from then on. */
@Component({
  selector: 'app-programme',
  imports: [
    ConfigNoticeComponent,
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
  /** Texts as typed, by their fields */
  private readonly typed = new EntryForm<Readonly<Record<string, string>>>(() => ({
    startTime: '00:00',
  }));
  protected readonly values = this.typed.fields;

  /**
   * Undefined as long as the template renders no `layer` element, hence the optional call in the
   * constructor's effect. As a signal it makes that effect run again once the element appears.
   */
  private readonly layer = viewChild<ElementRef<HTMLElement>>('layer');

  protected readonly targets = [
    { field: 'stdtemp', label: `${this.uis.standard}(℃):` },
    { field: 'mintemp', label: `${this.uis.min}(℃):` },
    { field: 'maxtemp', label: `${this.uis.max}(℃):` },
    { field: 'stdHumility', label: `${this.uis.stdhumility}(%):` },
    { field: 'lowHumility', label: `${this.uis.low}(%):` },
    { field: 'highHumility', label: `${this.uis.high}(%):` },
  ];
  /**
   * `kind` is the number of the list, not the position in this array: 0 keep-warm, 1 cooling, 2
   * ventilation. The configuration's isWarm counts differently, with '1' for keep-warm and '0' for
   * cooling. Only keep-warm passes true to stepFields, because its level goes up as the
   * temperature falls.
   */
  protected readonly kinds = [
    {
      kind: 0,
      text: this.uis.keepWarm,
      numbers: stepFields(true, ['warmReduceTemp', 'warmCancelTemp', 'warmkeepTime']),
    },
    {
      kind: 2,
      text: this.uis.ventilate,
      numbers: stepFields(false, ['ventAddTemp', 'ventCancelTemp', 'ventkeepTime']),
    },
    {
      kind: 1,
      text: this.uis.cooling,
      numbers: stepFields(false, ['coolAddTemp', 'coolCancelTemp', 'coolkeepTime']),
    },
  ] as const;

  protected readonly planRows = computed(() =>
    this.plans.listed().map(({ id, name }) => ({ entry: id, columns: [name] })),
  );
  /**
   * A set without a name or delay still gets its row, with a gap in the text. `??` keeps a delay
   * of 0 visible, where `||` would blank it.
   */
  protected readonly setRows = computed(() =>
    this.plans.sets().map(({ setId, name, actionDelay }) => ({
      entry: setId,
      columns: [`${name ?? ''},${this.uis.delay}${actionDelay ?? ''}${this.uis.minutes}`],
    })),
  );

  /** The plan editor knows two kinds: it would make a cooling plan of one for ventilation. */
  protected readonly planActions = computed<readonly RuleAction[]>(() => [
    ...(this.plans.kind() === VENTILATION
      ? [{ text: this.uis.view, run: () => this.plans.showSets() }]
      : [
          { text: this.uis.add, run: () => this.edit({ method: '1' }) },
          { text: this.uis.modify, run: () => this.revise() },
        ]),
    { text: this.uis.delete, run: () => this.plans.takeOffList(), isDanger: true },
  ]);
  protected readonly planEnd: readonly RuleAction[] = [
    { text: this.uis.cancel, run: () => this.plans.closePlans(), isMain: false },
    { text: this.uis.keep, run: () => this.plans.save(), isMain: true },
  ];
  protected readonly setActions: readonly RuleAction[] = [
    { text: this.uis.add, run: () => this.page.forward('add-programme') },
    { text: this.uis.delete, run: () => this.plans.deleteSet(), isDanger: true },
  ];
  protected readonly setEnd: readonly RuleAction[] = [
    { text: this.uis.up, run: () => this.plans.move(-1), isRepeated: true, isMain: false },
    { text: this.uis.down, run: () => this.plans.move(1), isRepeated: true },
    { text: this.uis.saveSets, run: () => this.plans.save(), isMain: true },
  ];
  /** Controllers have no place for a time point yet. */
  protected readonly actions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => void this.message.toast(this.uis.notStored) },
    {
      text: this.uis.del_time,
      run: () => void this.message.toast(this.uis.notStored),
      isDanger: true,
    },
  ];

  constructor() {
    this.page.whenOpened(() => {
      const query = this.page.query();
      // Has to come before the message, as it both takes in what another page handed over and
      // tells whether that found its place. Without `returnIndex` in the address it is given null.
      const isAllTaken = this.plans.arrive(query.get('returnIndex'));
      // The address must name `windPlan` as well, so that opening the page in another way stays
      // silent even when `arrive` returns false, as it does for a curtain while no plan is chosen.
      if (!isAllTaken && query.has('windPlan')) void this.message.toast(this.uis.noPlanForCurtain);
    });
    // On a phone it opens below the screen.
    afterRenderEffect(() => this.layer()?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  protected type(field: string, text: string): void {
    this.typed.change({ [field]: text });
  }

  protected choose(id: number): void {
    // planRows passes the id on unchanged as `entry`, so the strict comparison also finds an id
    // that is a text, such as '2'. An id that is not listed changes nothing.
    const plan = this.plans.listed().find((one) => one.id === id);
    if (plan) this.plans.choose(plan);
  }

  private revise(): void {
    // With no plan marked, the press has no effect and the list stays open.
    const plan = this.plans.marked();
    if (plan) this.edit({ id: plan.id });
  }

  /**
   * Closes the list before leaving, so both ways into the editor do so. A new plan is announced by
   * `method`, an existing one by its `id`.
   */
  private edit(which: { method: string } | { id: number }): void {
    this.plans.closePlans();
    this.page.forward('hot-cool-config', which);
  }
}
