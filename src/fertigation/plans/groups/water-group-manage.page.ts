/*
 * Reads the group file, the strategy file, the sensors and the valves of the machine, and edits
 * one group at a time in a form. Opening the page signs in first and then reads everything.
 * Clicking a row fills the form, and the typed name decides which place saving or deleting acts
 * on. Both go through write(), which passes a change and a refusal check to the garden file, then
 * empties the form and reads again. Places count from 1, and a place beyond the list stands for a
 * new group.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { breaksCaretText } from '@core/codec/caret-text';
import { readPropertyFile } from '@core/codec/property-file';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { MachineFile, Saving } from '@core/machine-file';
import { EntryForm } from '@core/open-forms';
import { DeviceAuthService } from '@core/services/device-sign-in';
import {
  GARDEN_FILES,
  GardenConfigWriteService,
  MachineFileQueryService,
} from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow, askedAbout } from '@core/ui/rule-list.component';
import { TickComponent } from '@core/ui/tick.component';
import { GroupSwitchQueryService } from '../../manual/manual-messages';
import { PageFilesService } from '../../page-files';
import { ValveNameConfigService } from '../../valve-names';
import { boundGroups, strategyOfGroup } from '../strategies/strategy-file';
import {
  EMPTY_GROUP,
  GroupEdit,
  SENSOR_KINDS,
  SensorKind,
  placeOfName,
  readGroup,
  readGroups,
  sensorChoices,
  withGroupIds,
  writeGroup,
} from './garden-groups';
import { groupManagement, sensorTexts } from './group-management.texts';
import { GroupValves } from './group-valves';

/** The irrigation groups of a machine: valves that water together, and the sensors they go by. */
@Component({
  selector: 'app-water-group-manage',
  imports: [
    IonContent,
    IonFooter,
    ChoiceComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
    TickComponent,
  ],
  providers: [
    DEVICE_PAGE,
    DeviceAuthService,
    MachineFileQueryService,
    GardenConfigWriteService,
    GroupSwitchQueryService,
    PageFilesService,
    ValveNameConfigService,
  ],
  templateUrl: './water-group-manage.page.html',
  styleUrls: ['../../../core/ui/cards.scss', './water-group-manage.page.scss'],
})
export class WaterGroupManagePage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly files = inject(MachineFileQueryService);

  protected readonly uis = textsOf(groupManagement);
  private readonly sensorTexts = textsOf(sensorTexts);
  private readonly notice = textsOf(common).notice;
  private readonly writer = inject(GardenConfigWriteService);
  protected readonly garden = new MachineFile({
    path: GARDEN_FILES.groups,
    writer: this.writer,
    list: 'group.',
    // The strategies' bound groups go into completing the ids. The arrow looks up this.schema only
    // when it is called, since that field is initialized after this one.
    complete: (garden) => withGroupIds(garden, boundGroups(this.schema.content())),
  });
  private readonly schema = new MachineFile({
    path: GARDEN_FILES.schema,
    writer: this.writer,
    list: 'schema.',
  });

  /**
   * Follows the group file until it is read, then the strategy file, so the buttons stay disabled
   * while either of these is under way.
   */
  protected readonly reading = computed(() =>
    this.garden.isRead() ? this.schema.reading.state() : this.garden.reading.state(),
  );

  private readonly sensors = this.page.perDevice(() => readPropertyFile(''));

  private readonly typed = new EntryForm<GroupEdit>(() => EMPTY_GROUP, {
    // Whatever order they were ticked in.
    stored: (group) => ({ ...group, allIncludeValves: new Set(group.allIncludeValves) }),
  });
  protected readonly form = this.typed.fields;
  /**
   * Has to be created while the page is being constructed, because GroupValves calls inject() in
   * its own fields, which needs an injection context.
   */
  protected readonly valves = new GroupValves(this.typed, this.garden.content);
  /**
   * The trimmed name serves for finding the place, for the checks and for the stored group, so "
   * North " and "North" are the same group.
   */
  private readonly name = computed(() => this.form().group_name.trim());
  /** The place in the file that saving takes. The group that has it is marked, and is the one to delete. */
  protected readonly groupItem = computed(() =>
    placeOfName(this.garden.content(), this.name(), this.typed.entry()),
  );

  /**
   * The entry is the place in the file, one more than the array index: the first group is entry 1.
   */
  protected readonly groupData = computed<readonly RuleRow[]>(() =>
    readGroups(this.garden.content()).map(({ name }, i) => ({
      entry: i + 1,
      columns: [String(i + 1), name],
    })),
  );
  protected readonly sensorRows = computed(() =>
    SENSOR_KINDS.map((kind) => ({
      kind,
      text: this.sensorTexts[kind],
      choices: sensorChoices(this.sensors(), kind),
    })),
  );
  protected readonly actions = computed<readonly RuleAction[]>(() => {
    const disabled = this.reading() === 'under way' || this.garden.isWriting();
    return [
      { text: this.uis.save, run: () => this.saveuser(), disabled },
      { text: this.uis.delete, run: () => this.deleteuser(), disabled, isDanger: true },
    ];
  });

  constructor() {
    this.page.whenOpened(() => void this.initOpenPage());
  }

  /**
   * The page may move on during the sign-in, so isCurrent is asked again before anything is read.
   */
  protected async initOpenPage(): Promise<void> {
    const isCurrent = this.page.moment();
    const isSignedIn = await this.auth.signInOrLeave(this.page.device(), 'machine', isCurrent);
    if (isSignedIn && isCurrent()) await this.read();
  }

  protected itemClick(place: number): void {
    this.typed.open(readGroup(this.garden.content(), place), place);
    // Not awaited: the form is filled at once, and a notice about interfaces may follow later.
    void this.onChooseIot();
  }

  protected type(group_name: string): void {
    this.typed.change({ group_name });
  }

  protected choose(kind: SensorKind, sensor: string): void {
    // Spreading the present iot keeps the sensors of the other kinds; change() is given the whole
    // iot object.
    this.typed.change({ iot: { ...this.form().iot, [kind]: sensor } });
  }

  protected async saveuser(): Promise<void> {
    const { uis } = this;
    if (this.page.refusesVisitor(this.notice, uis.visitor)) return;
    // Name, place and edit are taken before the question is asked, so typing while it is open does
    // not alter which group is written or what goes into it.
    const [name, place] = [this.name(), this.groupItem()];
    const edit = { ...this.form(), group_name: name };
    if (name === '') return this.mention(uis.groupNamePlace);
    if (breaksCaretText(name)) return this.mention(uis.brokenName);
    // With 3 groups, place 3 is an existing one and needs a yes before it is overwritten, while
    // place 4 adds a group without asking.
    const isKnown = place <= this.groupData().length;
    if (isKnown && !(await this.page.ask(this.notice, filled(uis.isKnown, name)))) return;
    await this.write(uis.saved, {
      change: (garden) => garden.edit((draft) => writeGroup(draft, place, edit)),
      refusal: this.valves.conflictOf(name),
    });
  }

  protected async deleteuser(): Promise<void> {
    const { uis } = this;
    if (this.page.refusesVisitor(this.notice, uis.visitor)) return;
    const place = this.groupItem();
    if (place > this.groupData().length) return this.mention(uis.noneSelected);
    const question = askedAbout(filled(uis.isMeant, place), this.groupData(), place);
    if (!(await this.page.ask(this.notice, question))) return;
    // The id is looked up before the write, while the group still stands at this place; the
    // refusal check needs it to find a strategy bound to the group.
    const id = this.garden.content().get(`group.${place}.id`) ?? '';
    await this.write(uis.deleted, {
      change: (content) => content.edit((draft) => draft.removeItem('group.', place)),
      // Somebody may have bound it since the page was opened.
      refusal: async (_, machine) => {
        // Fetches the strategy file anew from the machine instead of using the content read
        // earlier.
        const isBound = strategyOfGroup(await this.schema.fetch(machine), id) !== undefined;
        return isBound ? filled(uis.isBound, place) : undefined;
      },
    });
  }

  private async write(done: string, saving: Omit<Saving, 'failed'>): Promise<void> {
    const { failed } = this.uis;
    // Completing the garden file uses the strategy file's content, so nothing is written before
    // that has been read.
    if (!this.schema.isRead()) return this.mention(failed);
    const tell = (why: string) => {
      // Without a reason, filter(Boolean) drops the empty part and the message is a single line.
      this.mention([failed, why].filter(Boolean).join('\n'));
      // The list shows how the machine stands now.
      void this.garden.read();
    };
    // Kept for comparison after the save: if the form holds another object by then, something was
    // typed meanwhile, and it is not cleared away.
    const form = this.form();
    const saved = await this.typed.whileSaving(() =>
      this.garden.write({ ...saving, failed: tell }),
    );
    if (!saved) return;
    // Another truthy result skips the message, but the form is still emptied and the page read
    // again.
    if (saved === 'mine') this.mention(done);
    if (this.form() === form) this.typed.openSilently(EMPTY_GROUP);
    await this.read();
  }

  private async read(): Promise<void> {
    // The four readings run side by side; none waits for the result of another.
    await Promise.all([
      this.garden.read(),
      this.schema.read(),
      this.readSensors(),
      this.valves.read(),
    ]);
  }

  private async readSensors(): Promise<void> {
    const read = await this.page.send((machine) => this.files.read(machine, GARDEN_FILES.sensors));
    // When nothing was read, the sensors already shown remain.
    if (read) this.sensors.set(readPropertyFile(read.value));
  }

  /** The machine's interfaces must be there for its groups to work. */
  private async onChooseIot(): Promise<void> {
    const read = await this.page.send((machine) =>
      this.files.read(machine, GARDEN_FILES.interfaces),
    );
    // A failed reading does not count as missing interfaces; only a file that was read and has no
    // "iot." items brings the notice.
    if (read && readPropertyFile(read.value).count('iot.') === 0) {
      this.mention(this.uis.noInterfaces);
    }
  }

  private mention(text: string): void {
    void this.message.mention(this.notice, text);
  }
}

/** A text with the group in the place of its "%". */
function filled(text: string, group: string | number): string {
  // Replaces the first "%" only, and the function keeps a "$" in a group name literal.
  return text.replace('%', () => String(group));
}
