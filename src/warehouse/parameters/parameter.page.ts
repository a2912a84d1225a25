/*
 * Lets the user choose one of the warehouse's tables and add, save or delete its entries. Choosing
 * a table clears the rows and the form, then reads the entries anew. The code in the form decides
 * which row counts as selected, so typing another code moves the selection. Changes go through
 * `updateParameter`, which settles the code to send, passes the edit to the tables service and
 * reads the table again after a save.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { Refusal, changeFailureText } from '@core/failure';
import { TextSection, textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { Reading } from '@core/reading';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { CLOUD_PAGE, CloudPage } from '@core/visit';
import { lastPlaceOf } from '../goods-tables';
import {
  CHANGE,
  ParameterChange,
  ParameterEntry,
  ParameterQueryService,
  ParameterTypeEntry,
  ParameterTypeQueryService,
  ParameterUpdateService,
} from '../warehouse-messages';
import { WarehouseTables } from '../warehouse-tables';
import { warehouse } from '../warehouse.texts';
import { codeToSend, sortedTable } from './parameter-table';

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
    CLOUD_PAGE,
    ParameterQueryService,
    ParameterTypeQueryService,
    ParameterUpdateService,
    WarehouseTables,
  ],
  templateUrl: './parameter.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class ParameterPage {
  private readonly page = inject(CloudPage);
  private readonly nav = inject(NavController);
  private readonly message = inject(AlertToastPresenter);
  private readonly types = inject(ParameterTypeQueryService);
  private readonly tables = inject(WarehouseTables);

  protected readonly uis = textsOf(parameter);
  protected readonly common = textsOf(warehouse);

  protected readonly readingTypes = new Reading();
  private readonly paramdefines = signal<readonly ParameterTypeEntry[]>([]);
  protected readonly typeChoices = computed(() =>
    this.paramdefines().map(({ p_id, p_name }) => ({ value: String(p_id), text: p_name })),
  );
  protected readonly selectPDefine = signal('');

  protected readonly reading = new Reading();
  /** As the cloud had them when they were last read */
  private readonly parameters = signal<readonly ParameterEntry[]>([]);
  private readonly typed = new EntryForm(() => NO_ENTRY);
  protected readonly current = this.typed.fields;
  /** The code says which entry the buttons change or delete. */
  protected readonly selected = computed(() =>
    lastPlaceOf(this.parameters(), this.current().p_value),
  );
  /** The chosen one shows at once what is typed. */
  protected readonly rows = computed(() =>
    this.parameters().map((one, entry) => {
      // A typed code that no entry has leaves `selected` undefined, which equals no index, so the
      // rows then show what was last read.
      const { p_value, p_desc } = entry === this.selected() ? this.current() : one;
      return { entry, columns: [String(p_value), p_desc] };
    }),
  );
  /** The code that the goods added last were given: nobody has typed it. */
  private foundCode = '';

  protected readonly actions = computed<readonly RuleAction[]>(() => {
    // Codes for new goods follow those of the table.
    const disabled =
      this.page.isSaving() || !this.selectPDefine() || this.reading.state() !== 'done';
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

  constructor() {
    // The entries are read here only if a table has been chosen before; otherwise `choose` reads
    // them later.
    this.page.whenOpened(() => {
      void this.inquiryParamDefine();
      if (this.selectPDefine()) void this.changePDefine();
    });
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
    // The type has to be set before `changePDefine`, which takes it from the signal. The old rows
    // go at once, so that no code of the former table can be matched while the new one is being
    // read.
    this.selectPDefine.set(type);
    this.parameters.set([]);
    this.open(NO_ENTRY);
    void this.changePDefine();
  }

  protected async changePDefine(): Promise<void> {
    const type = this.selectPDefine();
    await this.reading.read(
      () => this.page.readToEdit((cloud) => this.tables.read(type, cloud)),
      (table) => {
        this.parameters.set(sortedTable(type, table));
        // `selected` is computed from the rows set just above, so the order matters. Without a
        // match the index is -1 and there is no entry: the form stays as it is. It also stays when
        // it holds unsaved typing.
        const entry = this.parameters()[this.selected() ?? -1];
        if (entry && !this.typed.isChanged()) this.typed.openSilently(formOf(entry));
      },
      (why) => this.tellNotRead(why),
    );
  }

  /** Of several entries with one code the last is the one to edit. */
  protected onSelectParameter(place: number): void {
    const { p_value } = this.parameters()[place]!;
    // With the codes 3, 5, 3 a tap on place 0 opens place 2, the same row that `selected` marks.
    this.open(formOf(this.parameters()[lastPlaceOf(this.parameters(), p_value)!]!));
  }

  /**
   * Forgets the found code too: the opened entry may have that very code, and `updateParameter`
   * would then take it for one that nobody chose.
   */
  private open(entry: typeof NO_ENTRY): void {
    this.typed.open(entry);
    this.foundCode = '';
  }

  protected type(change: Partial<typeof NO_ENTRY>): void {
    // A code typed by hand is the user's own, even if it equals the found one. A change of name or
    // remark leaves it a found one.
    if (change.p_value !== undefined) this.foundCode = '';
    this.typed.change(change);
  }

  private async updateParameter(change: ParameterChange): Promise<void> {
    const type = this.selectPDefine();
    // Another line may be chosen before the cloud has answered.
    const typed = this.current();
    // Adding goods twice in a row must not send one code twice. With 7 as the highest code, an
    // empty field sends 8, which then stands in the form and in `foundCode`. The next add finds
    // the two equal, starts from an empty code again and gets 9.
    const isAnew = change === CHANGE.add && typed.p_value === this.foundCode;
    let code = isAnew ? '' : typed.p_value;
    const edited = (present: readonly ParameterEntry[]) => {
      // The result is kept outside the function: a further call finds the code filled and returns
      // the same one, and the lines after the submit can show it in the form.
      code = codeToSend(type, code, present);
      return { ...typed, p_value: code };
    };
    const edit = { type, change, before: this.parameters(), edited };
    let isSaved = false;
    await this.page.submit(
      async (cloud, questions) => {
        const save = () => this.tables.save(cloud, edit, questions);
        // Stays false if the save throws, as the assignment is then never reached.
        isSaved = !!(await this.typed.whileSaving(save));
      },
      (_, failure) => {
        void this.message.toast(changeFailureText(failure, this.common.updateFailed));
        // After a lost answer nobody knows what the cloud has.
        if (!(failure instanceof Refusal)) void this.changePDefine();
      },
    );
    // Compares the object itself, so the code goes into the form only if nothing was opened or
    // typed since the start. The second check holds only when a code was found here. After a save
    // the form is marked as saved, so that the reading below may refresh it.
    if (this.current() === typed && code !== typed.p_value) {
      this.typed.change({ p_value: code });
      if (isSaved) this.typed.markSaved();
      // What may still arrive is tried again under the same code, or the goods would be there twice.
      this.foundCode = isSaved ? code : '';
    }
    // Comes after the code is in the form, because the reading looks up the entry to show by that
    // code.
    if (isSaved) await this.changePDefine();
  }

  private tellNotRead(why: string): void {
    void this.message.toast(this.common.tablesFailed + why);
  }
}

/**
 * Turns the code into text and a missing remark into an empty one, so that the fields of the form
 * are strings throughout.
 */
function formOf({ p_value, p_desc, p_remark = '' }: ParameterEntry): typeof NO_ENTRY {
  return { p_value: String(p_value), p_desc, p_remark };
}
