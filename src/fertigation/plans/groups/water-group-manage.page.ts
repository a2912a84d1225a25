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
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { TickComponent } from '@core/ui/tick.component';
import { GroupSwitchQueryService } from '../../manual/manual-messages';
import { PageFilesService } from '../../page-files';
import { ValveNameConfigService, valveName } from '../../valve-names';
import { boundGroups, strategyOfGroup } from '../strategies/strategy-file';
import {
  EMPTY_GROUP,
  GroupEdit,
  NamedValve,
  SENSOR_KINDS,
  SensorKind,
  heldElsewhere,
  isShared,
  offeredValves,
  placeOfName,
  readGroup,
  readGroups,
  sensorChoices,
  withGroupIds,
  writeGroup,
} from './garden-groups';
import { groupManagement, sensorTexts } from './group-management.texts';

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
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly files = inject(MachineFileQueryService);
  private readonly valves = inject(GroupSwitchQueryService);
  private readonly names = inject(ValveNameConfigService);

  protected readonly uis = textsOf(groupManagement);
  private readonly sensorTexts = textsOf(sensorTexts);
  private readonly notice = textsOf(common).notice;
  private readonly writer = inject(GardenConfigWriteService);
  protected readonly garden = new MachineFile({
    path: GARDEN_FILES.groups,
    writer: this.writer,
    list: 'group.',
    complete: (garden) => withGroupIds(garden, boundGroups(this.schema.content())),
  });
  private readonly schema = new MachineFile({
    path: GARDEN_FILES.schema,
    writer: this.writer,
    list: 'schema.',
  });

  protected readonly reading = computed(() =>
    this.garden.isRead() ? this.schema.reading.state() : this.garden.reading.state(),
  );

  private readonly sensors = this.page.perDevice(() => readPropertyFile(''));
  /** By board and index, "1_3". */
  private readonly machineValves = this.page.perDevice<readonly string[]>(() => []);
  /** Valves that were taken out of their groups since the last reading. */
  private readonly takenOut = this.page.perDevice<readonly string[]>(() => []);

  /** Valves that joined the form because no other group had them. */
  private readonly added = this.page.perDevice<readonly string[]>(() => []);

  /** The selected group's place in the file. */
  protected readonly groupItem = this.page.perDevice<number | undefined>(() => undefined);
  private readonly typed = new EntryForm<GroupEdit>(() => EMPTY_GROUP);
  protected readonly form = this.typed.fields;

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
  protected readonly included = computed(() =>
    this.form().allIncludeValves.map((key) => this.named(key)),
  );
  protected readonly offered = computed(() =>
    offeredValves(
      [...new Set([...this.machineValves(), ...this.takenOut()])].map((key) => this.named(key)),
      this.takenOut(),
      this.garden.content(),
      this.form(),
    ),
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
    this.page.whenLeft(() => {
      this.garden.reading.cancel();
      this.schema.reading.cancel();
    });
  }

  protected async initOpenPage(): Promise<void> {
    const isCurrent = this.page.moment();
    const isSignedIn = await this.auth.signInOrLeave(this.page.device(), 'machine', isCurrent);
    if (isSignedIn && isCurrent()) await this.read();
  }

  protected itemClick(place: number): void {
    this.groupItem.set(place);
    this.typed.open(readGroup(this.garden.content(), place));
    this.added.set([]);
    void this.onChooseIot();
  }

  protected type(group_name: string): void {
    this.typed.change({ group_name });
  }

  protected choose(kind: SensorKind, sensor: string): void {
    this.form.update((form) => ({ ...form, iot: { ...form.iot, [kind]: sensor } }));
  }

  protected selectSwitcher({ key, name }: NamedValve): void {
    this.setValves([...this.form().allIncludeValves, key]);
    if (!isShared(name)) this.added.update((keys) => [...keys, key]);
  }

  protected unselectSwitcher({ key }: NamedValve): void {
    this.setValves(this.form().allIncludeValves.filter((one) => one !== key));
    if (!this.added().includes(key)) this.takenOut.update((keys) => [...keys, key]);
    this.added.update((keys) => keys.filter((one) => one !== key));
  }

  protected async saveuser(): Promise<void> {
    const { uis } = this;
    if (this.page.refusesVisitor(this.notice, uis.visitor)) return;
    const edit = { ...this.form(), group_name: this.form().group_name.trim() };
    const name = edit.group_name;
    if (name === '') return this.mention(uis.groupNamePlace);
    if (breaksCaretText(name)) return this.mention(uis.brokenName);
    const isKnown = readGroups(this.garden.content()).some((group) => group.name === name);
    if (isKnown && !(await this.ask(uis.isKnown, name))) return;
    const added = this.added().filter((key) => !this.takenOut().includes(key));
    await this.write(uis.saved, {
      change: (garden) =>
        garden.edit((draft) => writeGroup(draft, placeOfName(garden, name), edit)),
      refusal: (garden) => this.valveRefusal(heldElsewhere(garden, name, added)),
    });
  }

  protected async deleteuser(): Promise<void> {
    const { uis } = this;
    if (this.page.refusesVisitor(this.notice, uis.visitor)) return;
    const place = this.groupItem();
    if (place === undefined) return this.mention(uis.noneSelected);
    if (!(await this.ask(uis.isMeant, place))) return;
    const id = this.garden.content().get(`group.${place}.id`) ?? '';
    await this.write(uis.deleted, {
      change: (content) => content.edit((draft) => draft.removeItem('group.', place)),
      // Somebody may have bound it since the page was opened.
      refusal: async (_, machine) => {
        const isBound = strategyOfGroup(await this.schema.fetch(machine), id) !== undefined;
        return isBound ? filled(uis.isBound, place) : undefined;
      },
    });
  }

  private async write(done: string, saving: Omit<Saving, 'failed'>): Promise<void> {
    const { failed } = this.uis;
    if (!this.schema.isRead()) return this.mention(failed);
    const tell = (why: string) => {
      this.mention([failed, why].filter(Boolean).join('\n'));
      // The list shows how the machine stands now, and its places may mean other groups.
      this.groupItem.set(undefined);
      void this.garden.read();
    };
    const form = this.form();
    const saved = await this.typed.whileSaving(() =>
      this.garden.write({ ...saving, failed: tell }),
    );
    if (!saved) return;
    if (saved === 'mine') this.mention(done);
    this.groupItem.set(undefined);
    if (this.form() === form) {
      this.typed.fill(EMPTY_GROUP);
      this.added.set([]);
    }
    await this.read();
  }

  private valveRefusal(held: ReturnType<typeof heldElsewhere>): string | undefined {
    return (
      held &&
      this.uis.isTaken
        .replace('%valve', () => this.named(held.valve).name)
        .replace('%group', () => held.group)
    );
  }

  private async read(): Promise<void> {
    this.takenOut.set([]);
    await Promise.all([
      this.garden.read(),
      this.schema.read(),
      this.readSensors(),
      this.readValves(),
      this.readNames(),
    ]);
  }

  private async readSensors(): Promise<void> {
    const read = await this.page.send((machine) => this.files.read(machine, GARDEN_FILES.sensors));
    if (read) this.sensors.set(readPropertyFile(read.value));
  }

  private async readValves(): Promise<void> {
    const read = await this.page.send(
      (machine) => this.valves.send(machine),
      (why) => void this.message.toast(this.uis.valvesFailed + why),
    );
    if (read)
      this.machineValves.set(read.value.valves.map(({ board, index }) => `${board}_${index}`));
  }

  private async readNames(): Promise<void> {
    await this.page.send(
      (machine) => this.names.load(machine),
      () => void this.message.toast(this.uis.namesFailed),
    );
  }

  /** The machine's interfaces must be there for its groups to work. */
  private async onChooseIot(): Promise<void> {
    const read = await this.page.send((machine) =>
      this.files.read(machine, GARDEN_FILES.interfaces),
    );
    if (read && readPropertyFile(read.value).count('iot.') === 0) {
      this.mention(this.uis.noInterfaces);
    }
  }

  private setValves(allIncludeValves: readonly string[]): void {
    this.typed.change({ allIncludeValves });
  }

  private named(key: string): NamedValve {
    return { key, name: valveName(key, this.session.getValvesName(this.page.device())[key]) };
  }

  private ask(question: string, group: string | number): Promise<boolean> {
    return this.page.ask(this.notice, filled(question, group));
  }

  private mention(text: string): void {
    void this.message.mention(this.notice, text);
  }
}

/** A text with the group in the place of its "%". */
function filled(text: string, group: string | number): string {
  return text.replace('%', () => String(group));
}
