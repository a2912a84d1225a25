/*
 * Shows and edits the irrigation strategies of one machine. On opening it signs in, reads the
 * strategy and group files, and loads the strategy of the group named in the address. The form,
 * slot editor and group picker all work on one shared EntryForm. Changes stay there until btn_save
 * checks them and writes the strategy file, while deletions change the local copy of that file and
 * go out with the next write. The file may change during a write, so conflicts are checked before
 * it and handed along as a refusal.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { breaksCaretText } from '@core/codec/caret-text';
import { PropertyFile } from '@core/codec/property-file';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { MachineFile, Saving } from '@core/machine-file';
import { EntryForm, OpenForms } from '@core/open-forms';
import { DeviceAuthService } from '@core/services/device-sign-in';
import {
  GARDEN_FILES,
  GardenConfigWriteService,
  MachineFileQueryService,
} from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { ScrollToDirective } from '@core/ui/scroll-to.directive';
import { TickComponent } from '@core/ui/tick.component';
import { readGroups } from '../groups/garden-groups';
import { GroupPicker } from './group-picker';
import { irrigationStrategy } from './irrigation-strategy.texts';
import { RunDaysComponent } from './run-days.component';
import { SlotEditorComponent } from './slot-editor.component';
import { SlotEditing } from './slot-editing';
import {
  EMPTY_STRATEGY,
  StrategyEdit,
  boundElsewhere,
  closeGaps,
  hasDays,
  placeOfStrategy,
  readStrategies,
  readStrategy,
  removeStrategy,
  startTimeOf,
  strategyOfGroup,
  writeStrategy,
} from './strategy-file';

/** The irrigation strategies of a machine, one at a time: its days, its time slots and the groups it waters. */
@Component({
  selector: 'app-water-schema-config-view',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
    RunDaysComponent,
    ScrollToDirective,
    SlotEditorComponent,
    TickComponent,
  ],
  providers: [DEVICE_PAGE, DeviceAuthService, MachineFileQueryService, GardenConfigWriteService],
  templateUrl: './water-schema-config-view.page.html',
  styleUrls: ['../../../core/ui/cards.scss', './water-schema-config-view.page.scss'],
})
export class WaterSchemaConfigViewPage {
  protected readonly page = inject(DevicePage);
  private readonly route = inject(ActivatedRoute);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);

  protected readonly uis = textsOf(irrigationStrategy);
  protected readonly common = textsOf(common);

  private readonly writer = inject(GardenConfigWriteService);
  protected readonly schema = new MachineFile({
    path: GARDEN_FILES.schema,
    writer: this.writer,
    list: 'schema.',
    // Drops strategies without a name and makes each id equal its place; the code below relies on
    // the place as the strategy's number.
    complete: (schema) => schema.edit(closeGaps),
  });
  private readonly garden = new MachineFile({
    path: GARDEN_FILES.groups,
    writer: this.writer,
    list: 'group.',
  });
  /**
   * Follows the strategy file until it is read, then the group file, so 'done' stands for both.
   */
  protected readonly reading = computed(() =>
    this.schema.isRead() ? this.garden.reading.state() : this.schema.reading.state(),
  );

  protected readonly schemalist = this.page.perDevice(() => false);
  /** The strategy that is marked in the list, by its number in the file. */
  private readonly marked = this.page.perDevice<number | undefined>(() => undefined);
  /**
   * The entry is the place in the file, counted from 1, and not the stored id; marked and
   * removeStrategy use the same number.
   */
  protected readonly selectedGroups = computed<readonly RuleRow[]>(() =>
    readStrategies(this.schema.content()).map(({ id, name }, i) => ({
      entry: i + 1,
      columns: [id, name],
    })),
  );
  /** None once the last strategy was deleted while it was marked. */
  protected readonly schemaItem = computed(() => {
    // Checked against the present length: with strategy 3 marked, a list cut to two leaves nothing
    // marked.
    const number = this.marked();
    return number !== undefined && number <= this.selectedGroups().length ? number : undefined;
  });

  private readonly forms = new OpenForms();
  /**
   * The strategy being edited, shared by slots and picker below, which therefore have to be
   * created after it.
   */
  private readonly typed = new EntryForm<StrategyEdit>(() => EMPTY_STRATEGY, {
    inner: this.forms,
  });
  protected readonly strategy = this.typed.fields;
  protected readonly slots = new SlotEditing(this.typed);
  /**
   * Here the entry is the index in the slot list and starts at 0, unlike that of the strategy
   * rows.
   */
  protected readonly slotRows = computed<readonly RuleRow[]>(() =>
    this.strategy().grid_schema_series_data.map((slot, entry) => ({
      entry,
      columns: [startTimeOf(slot)],
    })),
  );

  private readonly groupData = computed(() => readGroups(this.garden.content()));
  protected readonly picker = new GroupPicker(this.typed, this.groupData);

  /**
   * Computed because the delete action depends on whether the file may be edited; the fixed lists
   * below need no such tracking.
   */
  protected readonly listActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.select, run: () => this.selectSchema() },
    { text: this.uis.cancel, run: () => this.backlist() },
    {
      text: this.uis.deleteStrategy,
      run: () => this.deleteSchema(),
      disabled: !this.schema.mayEdit(),
      isDanger: true,
    },
  ]);
  protected readonly slotActions: readonly RuleAction[] = [
    { text: this.uis.add, run: () => this.slots.listControl('open') },
    { text: this.uis.deleteSlot, run: () => this.slots.delete_time(), isDanger: true },
  ];
  protected readonly editorActions: readonly RuleAction[] = [
    { text: this.uis.save, run: () => this.slots.save_time() },
    { text: this.common.close, run: () => this.slots.listControl('close') },
  ];
  protected readonly pickerActions: readonly RuleAction[] = [
    { text: this.uis.select, run: () => void this.picker.store() },
    { text: this.uis.cancel, run: () => this.picker.revert() },
  ];
  protected readonly actions = computed<readonly RuleAction[]>(() => [
    {
      text: this.uis.takeeffect,
      run: () => this.btn_save(),
      disabled: this.reading() !== 'done' || this.schema.isWriting(),
    },
  ]);

  constructor() {
    // Makes forms.store() in btn_save cover the slot editor and the group picker.
    this.forms.add(this.slots);
    this.forms.add(this.picker);
    this.page.whenOpened(() => void this.open());
  }

  protected schemasClick(): void {
    this.schemalist.set(true);
  }

  protected itemClick(number: number): void {
    this.marked.set(number);
  }

  protected backlist(): void {
    this.schemalist.set(false);
    // Cancelling also clears the mark, so the list opens next time with nothing chosen.
    this.marked.set(undefined);
  }

  protected selectSchema(): void {
    const number = this.schemaItem();
    if (number === undefined) return this.mention(this.uis.noStrategy);
    this.schemalist.set(false);
    this.load(number);
  }

  /** Here only: the machine learns of it with the next strategy that takes effect. */
  protected async deleteSchema(): Promise<void> {
    const number = this.schemaItem();
    if (number === undefined) return this.mention(this.uis.noStrategy);
    // schemaItem has just confirmed that the number is within the list, so the row exists.
    const [id, name] = this.selectedGroups()[number - 1]!.columns;
    // A function as replacement keeps signs such as $& in a name from being read as patterns.
    const question = this.uis.isDeletionMeant.replace('%', () => `${id}-${name}`);
    // Editing is checked again because the state of the file may have changed while the question
    // was open.
    if (!(await this.page.ask(this.uis.deleting, question)) || !this.schema.mayEdit()) return;
    this.schema.edit((file) => file.edit((draft) => removeStrategy(draft, number)));
    // Left in the form, it would come back with the next one that takes effect.
    if (this.strategy().schema_name === name) {
      this.typed.revert();
      this.show(EMPTY_STRATEGY);
    }
    void this.message.toast(this.uis.deleted);
  }

  protected change(part: Partial<StrategyEdit>): void {
    this.typed.change(part);
  }

  /** Writes the strategy under its name: a new name makes a new strategy. */
  protected async btn_save(): Promise<void> {
    const { uis } = this;
    if (this.page.refusesVisitor(this.common.notice, uis.visitor)) return;
    // Has to come before the strategy is read on the next line, so that an open slot or group
    // choice is included. If one cannot be stored, saving stops here.
    if (!this.forms.store()) return;
    // Names are compared without outer spaces, since a strategy is found by its exact name and 'a
    // ' would become a second one.
    const strategy = { ...this.strategy(), schema_name: this.strategy().schema_name.trim() };
    const name = strategy.schema_name;
    // With no name in the form but changes in the file, such as a deletion, only those are written
    // and the form's checks are skipped.
    if (name === '' && this.schema.isEdited()) {
      await this.write({});
      return;
    }
    // The text for a missing name is not accepted as a name either.
    if (name === '' || name === uis.noName) return this.mention(uis.noName);
    // The name is stored in a caret-separated file, so a text that would break that format is
    // turned away.
    if (breaksCaretText(name)) return this.mention(uis.brokenName);
    // Leaving out the group for which the page was opened is allowed once confirmed; otherwise the
    // picker opens to add it.
    if (!strategy.groupButton.some(({ id }) => id === this.groupId()) && !(await this.isMeant())) {
      return this.picker.isOpen.set(true);
    }
    if (!hasDays(strategy)) return this.mention(uis.noDays);
    const conflict = this.conflictOf(this.schema.content(), strategy);
    if (conflict) return void this.message.mention(uis.failed, conflict);
    const hasSlots = strategy.grid_schema_series_data.length > 0;
    // The change is a function of the file and not a finished text, so it can be applied to the
    // content that write hands it. The same goes for the refusal, which repeats the conflict check
    // on that content.
    const saving = {
      change: (schema: PropertyFile) => schema.edit((draft) => writeStrategy(draft, strategy)),
      refusal: (schema: PropertyFile) => this.conflictOf(schema, strategy),
    };
    // A strategy without slots is still written; the message then adds that slots are needed.
    const saved = await this.typed.whileSaving(() =>
      this.write(saving, hasSlots ? '' : uis.needsSlots),
    );
    // If another name was typed during the write, the form now holds a different strategy and is
    // left alone.
    if (!saved || this.strategy().schema_name.trim() !== name) return;
    if (saved === 'mine') {
      // Marks exactly what was written, not what the form holds by now, and then shows the name
      // without its outer spaces.
      this.typed.markSaved(strategy);
      this.change({ schema_name: name });
    } else {
      // For any other success the form is loaded again from the file, found by name because its
      // number may have changed.
      this.typed.markSaved();
      this.load(placeOfStrategy(this.schema.content(), name));
    }
  }

  private async write(saving: Omit<Saving, 'failed'>, hint = '') {
    const { failed, inForce } = this.uis;
    // Drops an empty reason, so the message does not end in a blank line.
    const tell = (why: string) => this.mention([failed, why].filter(Boolean).join('\n'));
    const saved = await this.schema.write({ ...saving, failed: tell });
    // Only 'mine' is announced here; other results are left to the caller.
    if (saved === 'mine') this.mention(inForce + hint);
    return saved;
  }

  /** A group follows one strategy only. */
  private conflictOf(schema: PropertyFile, strategy: StrategyEdit): string | undefined {
    const conflict = boundElsewhere(schema, strategy);
    // Undefined when there is no conflict, which lets the callers use the text itself as the test.
    return (
      conflict &&
      this.uis.boundElsewhere
        .replace('%strategy', () => conflict.strategy)
        .replace('%group', () => conflict.group)
    );
  }

  private isMeant(): Promise<boolean> {
    return this.page.ask(this.uis.groupMissing, this.uis.isMissingMeant);
  }

  /** The page is opened for one group and begins with its strategy. */
  private groupId(): string {
    return this.route.snapshot.queryParamMap.get('id') ?? '';
  }

  private async open(): Promise<void> {
    // Taken before the first wait, so that a sign-in which ends after the page has moved on does
    // not start reading.
    const isCurrent = this.page.moment();
    const isSignedIn = await this.auth.signInOrLeave(this.page.device(), 'machine', isCurrent);
    if (!isSignedIn || !isCurrent()) return;
    // Both files are needed: the strategy holds only group ids, and the group file turns them into
    // groups.
    const isRead = await Promise.all([this.schema.read(), this.garden.read()]);
    const number = strategyOfGroup(this.schema.content(), this.groupId());
    // If the group has no strategy yet, the form is left as it is.
    if (isRead.every(Boolean) && number !== undefined) this.load(number);
  }

  private load(number: number): void {
    this.show(readStrategy(this.schema.content(), number, this.groupData()));
  }

  private show(strategy: StrategyEdit): void {
    this.typed.open(strategy);
    // The picker is reset after the form is opened, so that no choice made for the previous
    // strategy is carried over.
    this.picker.revert();
  }

  private mention(text: string): void {
    void this.message.mention(this.common.notice, text);
  }
}
