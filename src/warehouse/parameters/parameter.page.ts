import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { CutReply, Refusal, changeFailureText, isAnswerLost, notSent } from '@core/failure';
import { CLOUD, Peer } from '@core/device';
import { TextSection, textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { Reading } from '@core/reading';
import { changesEnded, runChange } from '@core/transport/changes';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import {
  CHANGE,
  ParameterChange,
  ParameterEntry,
  ParameterQueryService,
  ParameterTypeEntry,
  ParameterTypeQueryService,
  ParameterUpdateService,
  isSameCode,
} from '../warehouse-messages';
import { warehouse } from '../warehouse.texts';
import { entryOf } from '../goods-tables';
import { codeToSend, isSameEntry, sortedTable } from './parameter-table';

const parameter = {
  type: ['参数类型', 'Table'],
  code: ['参数代码(不填max+1):', 'Code (left empty: the next free one):'],
  name: ['参数中文:', 'Name:'],
  remark: ['参数备注:', 'Remark:'],
  add: ['添加', 'Add'],
  delete: ['删除', 'Delete'],
  save: ['保存', 'Save'],
} as const satisfies TextSection;

const NO_ENTRY = { p_value: '', p_desc: '', p_remark: '' };

/** The tables by which the warehouse names its stores, racks, goods and reasons. */
@Component({
  selector: 'app-parameter',
  imports: [
    IonContent,
    ChoiceComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
  ],
  providers: [
    TransportService,
    ParameterQueryService,
    ParameterTypeQueryService,
    ParameterUpdateService,
  ],
  templateUrl: './parameter.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class ParameterPage {
  private readonly nav = inject(NavController);
  private readonly message = inject(AlertToastPresenter);
  private readonly types = inject(ParameterTypeQueryService);
  private readonly tables = inject(ParameterQueryService);
  private readonly updates = inject(ParameterUpdateService);

  protected readonly uis = textsOf(parameter);
  protected readonly common = textsOf(warehouse);

  protected readonly readingTypes = new Reading();
  private readonly paramdefines = signal<readonly ParameterTypeEntry[]>([]);
  protected readonly typeChoices = computed(() =>
    this.paramdefines().map(({ p_id, p_name }) => ({ value: String(p_id), text: p_name })),
  );
  protected readonly selectPDefine = signal('');

  protected readonly reading = new Reading();
  private readonly parameters = signal<readonly ParameterEntry[]>([]);
  /** As the cloud had them: those on the screen change while they are typed. */
  private before: readonly ParameterEntry[] = [];
  protected readonly rows = computed(() =>
    this.parameters().map(({ p_value, p_desc }, entry) => ({
      entry,
      columns: [String(p_value), p_desc],
    })),
  );
  protected readonly selected = signal<number | undefined>(undefined);
  private readonly typed = new EntryForm(() => NO_ENTRY);
  protected readonly current = this.typed.fields;
  /** The code that the goods added last were given: nobody has typed it. */
  private foundCode = '';
  private readonly isBusy = signal(false);
  private visit = new AbortController();

  protected readonly actions = computed<readonly RuleAction[]>(() => {
    // Codes for new goods follow those of the table.
    const disabled = this.isBusy() || !this.selectPDefine() || this.reading.state() !== 'done';
    return [
      { text: this.uis.add, run: () => this.updateParameter(CHANGE.add), disabled },
      { text: this.uis.save, run: () => this.updateParameter(CHANGE.save), disabled },
      {
        text: this.uis.delete,
        run: () => this.updateParameter(CHANGE.delete),
        disabled,
        isDanger: true,
      },
    ];
  });
  protected readonly links: readonly RuleAction[] = [
    {
      text: this.common.store,
      run: () => void this.nav.navigateForward('/inquery'),
      isMain: false,
    },
  ];

  ionViewWillLeave(): void {
    this.visit.abort();
  }

  ionViewWillEnter(): void {
    this.visit = new AbortController();
    void this.inquiryParamDefine();
    if (this.selectPDefine()) void this.changePDefine();
  }

  protected async inquiryParamDefine(): Promise<void> {
    await this.readingTypes.read(
      () => this.types.query(),
      (types) => this.paramdefines.set(types),
      (why) => this.tellNotRead(why),
    );
  }

  /** What was chosen or typed belongs to the table before. */
  protected choose(type: string): void {
    this.selectPDefine.set(type);
    this.parameters.set([]);
    this.open(NO_ENTRY);
    void this.changePDefine();
  }

  protected async changePDefine(): Promise<void> {
    const type = this.selectPDefine();
    await this.reading.read(
      async () => {
        await changesEnded(CLOUD);
        return this.tables.query([type]);
      },
      ([table]) => {
        if (!table) throw new CutReply();
        this.before = table.data;
        this.parameters.set(sortedTable(type, table.data));
        this.selected.set(undefined);
      },
      (why) => this.tellNotRead(why),
    );
  }

  /** Of several entries with one code the last is the one to edit. */
  protected onSelectParameter(place: number): void {
    // Without what was typed in another line, which is not stored.
    const entries = sortedTable(this.selectPDefine(), this.before);
    this.parameters.set(entries);
    const code = entries[place]!.p_value;
    const last = entries.reduce((at, one, i) => (isSameCode(one.p_value, code) ? i : at), place);
    const { p_value, p_desc, p_remark = '' } = entries[last]!;
    this.selected.set(last);
    this.open({ p_value: String(p_value), p_desc, p_remark });
  }

  private open(entry: typeof NO_ENTRY): void {
    this.typed.open(entry);
    this.foundCode = '';
  }

  /** The chosen line shows it at once. */
  protected type(change: Partial<typeof NO_ENTRY>): void {
    if (change.p_value !== undefined) this.foundCode = '';
    const entry = { ...this.current(), ...change };
    this.current.set(entry);
    this.parameters.update((all) => all.map((one, i) => (i === this.selected() ? entry : one)));
  }

  private async updateParameter(change: ParameterChange): Promise<void> {
    if (this.isBusy()) return;
    const type = this.selectPDefine();
    // Another line may be chosen before the cloud has answered.
    const typed = this.current();
    const questions = new Questions(this.message, this.visit.signal);
    this.isBusy.set(true);
    try {
      const isSent = await runChange(CLOUD, async (cloud) => {
        const present = await this.readAgain(type, cloud);
        const isAnew = change === CHANGE.add && typed.p_value === this.foundCode;
        const code = isAnew ? '' : typed.p_value;
        const entry = { ...typed, p_value: codeToSend(type, code, present) };
        if (this.current() === typed) {
          this.current.set(entry);
          if (code === '') this.foundCode = entry.p_value;
        }
        if (change === CHANGE.save && !(await this.mayReplace(present, entry, questions))) {
          return false;
        }
        await this.updates.update(type, entry, change);
        if (this.current() === entry) this.typed.settle();
        return true;
      });
      if (isSent) await this.changePDefine();
    } catch (failure) {
      void this.message.toast(changeFailureText(failure, this.common.updateFailed));
      // Should they have arrived, the same code keeps the goods from being added twice.
      if (isAnswerLost(failure)) this.foundCode = '';
      // After a lost answer nobody knows what the cloud has.
      if (!(failure instanceof Refusal)) await this.changePDefine();
    }
    this.isBusy.set(false);
  }

  /** Others work with the tables, too: codes that were free may be taken, entries may have changed. */
  private async readAgain(type: string, cloud: Peer): Promise<readonly ParameterEntry[]> {
    const [table] = await this.tables.query([type], cloud).catch(notSent);
    if (!table) throw new Error(new CutReply().message);
    return table.data;
  }

  private async mayReplace(
    entries: readonly ParameterEntry[],
    typed: ParameterEntry,
    questions: Questions,
  ): Promise<boolean> {
    const present = entryOf(entries, typed.p_value);
    const known = [entryOf(this.before, typed.p_value), typed];
    if (!present || known.some((one) => one && isSameEntry(one, present))) return true;
    const event = this.common.changedElsewhere + present.p_desc;
    const stays = await questions.askWhoseStays(event);
    if (stays === 'theirs') void this.changePDefine();
    return stays === 'mine';
  }

  private tellNotRead(why: string): void {
    void this.message.toast(this.common.tablesFailed + why);
  }
}
