/*
 * Draws the page on which infrared units are edited and commanded, with a separate form for Daikin
 * units. Two forms are nested: `typed` holds the fields of one unit, `edited` the whole list.
 * Saving moves the fields into the list; submitting saves them first and then writes the list into
 * the draft that `ConfigPage` hands out. Commands and status queries are sent at once and leave
 * that draft alone. `selected` ties the parts together, as it finds the unit that the typed
 * address names.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Device } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { Refusal, changeFailureText } from '@core/failure';
import { IrAcCommandService, IrAcStatusQueryService } from '@core/services/configuration-commands';
import { EntryForm, OpenForms } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ScrollToDirective } from '@core/ui/scroll-to.directive';
import { AC_MODES, WIND_SPEEDS, numbered } from '../air-conditioner-codes';
import { ConfigNoticeComponent } from '../config-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { air_condition_config } from './air-condition-config.texts';
import { DaikinComponent } from './daikin.component';
import {
  ADDRESS_MISSING,
  IrSettings,
  NO_SETTINGS,
  hasAddress,
  isAddress,
  readConditioners,
  settingsFault,
  startFault,
  withStatus,
  writeConditioners,
} from './infrared-conditioner';

type ConditionerList = ReturnType<typeof readConditioners>;

const BRIEFLY = 2000;

/** Edits the list of a zone's infrared air conditioners, and switches air conditioners at once. */
@Component({
  selector: 'app-air-condition-config',
  imports: [
    IonContent,
    IonFooter,
    ChoiceComponent,
    ConfigNoticeComponent,
    DaikinComponent,
    InputFieldComponent,
    PageHeaderComponent,
    RuleActionsComponent,
    RuleListComponent,
    ScrollToDirective,
  ],
  providers: [CONFIG_PAGE, IrAcCommandService, IrAcStatusQueryService],
  templateUrl: './air-condition-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './air-condition-config.page.scss'],
})
export class AirConditionConfigPage {
  protected readonly page = inject(ConfigPage);
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  private readonly queries = inject(IrAcStatusQueryService);
  private readonly commands = inject(IrAcCommandService);

  protected readonly uis = textsOf(air_condition_config);
  protected readonly kinds = [
    { value: 'infrared', text: '红外空调控制器' },
    { value: 'daikin', text: '大金空调控制器' },
  ] as const;
  /**
   * The values are places written as text, as the stored codes are: `制冷` at place 1 becomes the
   * value `'1'`.
   */
  protected readonly modes = numbered(AC_MODES);
  protected readonly windSpeeds = numbered(WIND_SPEEDS);

  protected readonly kind = this.page.perDevice<'infrared' | 'daikin'>(() => 'infrared');
  private readonly unitForm = new OpenForms();
  private readonly edited = new EntryForm(() => ({ list: readConditioners(this.store) }), {
    // Blanks the status, so two lists that differ only in what the units last reported give the
    // same result here.
    stored: ({ list }) => list.values.map((unit) => ({ ...unit, status: '' })),
    inner: this.unitForm,
  });
  private readonly list = computed(() => this.edited.fields().list);
  /**
   * `entry` is the unit's place in the list, the number that `selectedIr` expects back.
   */
  protected readonly rows = computed(() =>
    this.list().values.map(({ address, name, status }, entry) => ({
      entry,
      columns: [address, name, status],
    })),
  );
  /**
   * How often the form was asked for since it was last closed; 0 while it is closed. Each change scrolls it
   * into view.
   */
  protected readonly openings = this.page.perDevice(() => 0);
  private readonly typed = new EntryForm(() => NO_SETTINGS);
  protected readonly form = this.typed.fields;
  /** The unit that the form's address names, and so the one that is saved, commanded or deleted. */
  protected readonly selected = computed(() => {
    const { address } = this.form();
    // The opened entry goes before the search by address. If the units at 0 and 2 both have
    // address 5 and the second was opened, the result is 2, where `findIndex` alone would give 0.
    // Without an opened entry, -1 finds no unit and the search decides.
    const units = this.list().values;
    const opened = this.typed.entry() ?? -1;
    // Two units may have one address, and a damaged entry has none.
    if (units[opened]?.address === address) return opened;
    // Turns "not found" into undefined. Place 0 is a valid result, so callers must compare with
    // undefined and not test for a truthy value.
    const place = units.findIndex(hasAddress(address));
    return place < 0 ? undefined : place;
  });
  private readonly isAsking = this.page.perDevice(() => false);
  /**
   * Names the unit whose commands are ordered. Each unit has an order of its own, so that a silent one holds up
   * no other.
   */
  private readonly unit = computed(() => `infrared ${this.form().address.trim()}`);
  private readonly order = computed(() => this.page.orderOf(this.unit()));

  protected readonly listActions = computed<RuleAction[]>(() => [
    {
      text: '刷新状态',
      run: () => void this.refreshStatus(),
      disabled: this.isAsking(),
      isMain: false,
    },
    { text: '添加', run: () => this.openForm() },
    { text: '删除', run: () => this.onDelIrDev(), isDanger: true },
  ]);
  protected readonly editing = [
    { text: '保存', run: () => this.onSaveIrAc() },
    { text: '关闭', run: () => this.closeForm() },
  ];
  protected readonly switches = computed<RuleAction[]>(() => [
    // The off button "关" must not stand below "关闭", which closes the form.
    {
      text: '关',
      run: () => this.command('2'),
      disabled: this.order().isStopping(),
      isMain: false,
    },
    {
      text: '开',
      // Asks for the start with exactly the typed settings: once the temperature is changed from
      // 25 to 26, the name differs and the button can be used again.
      run: () => this.onOpenIrAc(),
      disabled: this.order().isUnderWay(startOf(this.form())),
    },
    { text: '自动', run: () => this.command('0'), disabled: this.order().isUnderWay('0') },
  ]);
  protected readonly submitting = [{ text: '提交', run: () => this.submitIr() }];

  constructor() {
    // Hands over `onSaveIrAc` as the way to store the typed fields. It returns false when the
    // settings have a fault, so the list stays unchanged.
    this.unitForm.addFields(this.typed, () => this.onSaveIrAc());
  }

  protected change(part: Partial<IrSettings>): void {
    this.typed.change(part);
  }

  protected selectedIr(entry: number): void {
    const unit = this.list().values[entry];
    if (!unit) return;
    const { address, name, model, temp, wind } = unit;
    // Passing `entry` lets `selected` keep to this very unit when another one has the same
    // address.
    this.typed.open({ address, name, model, temp, wind }, entry);
    this.openForm();
  }

  private openForm(): void {
    // Counts instead of setting a flag, because a signal set to the value it already has notifies
    // nobody. Opening a second unit turns 1 into 2, which is a change again.
    this.openings.update((times) => times + 1);
  }

  private closeForm(): void {
    this.typed.revertWithNotice();
    this.openings.set(0);
  }

  private edit(change: (list: ConditionerList) => ConditionerList): void {
    this.edited.change({ list: change(this.list()) });
  }

  /** Stores the form as the unit of its address: a new address adds a unit. */
  private onSaveIrAc(): boolean {
    const form = this.form();
    const fault = settingsFault(form);
    if (fault !== undefined) {
      void this.message.toastWithSeconds(fault, BRIEFLY);
      return false;
    }
    // The status starts empty, and stays so until `refreshStatus` brings a new report.
    const unit = { ...form, status: '' };
    // Undefined means that no unit has the typed address. Opening the unit with address 3 and
    // typing 5 therefore adds a unit, if 5 is new, and leaves the one with address 3 as it was.
    const place = this.selected();
    this.edit((list) => (place === undefined ? list.add(unit) : list.replace(place, unit)));
    // Makes the saved unit the opened entry. For an added one that is the last place of the list
    // as it is after the edit: with three units before, `length - 1` is now 3.
    this.typed.openSilently(form, place ?? this.list().values.length - 1);
    return true;
  }

  private onDelIrDev(): void {
    const selected = this.selected();
    if (selected === undefined) {
      return void this.message.toastWithSeconds('请选择要删除的记录', BRIEFLY);
    }
    this.edit((list) => list.remove(selected));
    // The form still shows the deleted unit. It counts as stored, so that submitting does not bring the unit
    // back.
    this.typed.openSilently(this.form());
  }

  private submitIr(): void {
    // Comes before the list is read, because storing the open fields can change the list. Read
    // earlier, `list` would lack the unit just typed. Faulty fields end the submit here.
    if (!this.unitForm.store()) return;
    const list = this.list();
    // If the draft is not saved, the list form stays as it is, so the edits are not lost.
    if (!this.page.save((draft) => writeConditioners(draft, list, this.store.edition))) return;
    this.edited.openSilently({ list: list.asWritten() });
    void this.message.toastWithSeconds('已经存入本地缓存，请到上一级提交', 1500);
  }

  private async refreshStatus(): Promise<void> {
    const addresses = this.list().values.map(({ address }) => address.trim());
    // Units without a usable address are left out of the query. If none remains, nothing is sent
    // and `isAsking` is never set.
    const known = addresses.filter(isAddress);
    if (known.length === 0) return;
    this.isAsking.set(true);
    const reports = await this.page.send(
      (device) => this.queries.queryDevStatus(device, known),
      (why) => void this.message.toast(`发送异常:${why}`),
    );
    this.isAsking.set(false);
    // `edit` reads the list only now, when the answer is there, so units that were saved during
    // the wait are kept. Without reports the old statuses stay.
    if (reports) this.edit((list) => withStatus(list, reports.value));
  }

  private async onOpenIrAc(): Promise<void> {
    const form = this.form();
    // Only a start is checked for its settings. Off and automatic need no more than an address,
    // which `command` checks itself.
    const fault = startFault(form);
    if (fault !== undefined) return void this.message.toast(fault);
    await this.command('1', form);
  }

  private async command(command: '0' | '1' | '2', settings?: IrSettings): Promise<void> {
    const { address } = this.form();
    if (!isAddress(address)) return void this.message.toast(ADDRESS_MISSING);
    // Off and automatic come without settings, so zeros fill those places of the command.
    const { model, temp, wind } = settings ?? { model: '0', temp: '0', wind: '0' };
    // Unit, address and settings are read before the first `await`. Typing another address while
    // the command is under way does not redirect it.
    const unit = this.unit();
    const send = (device: Device) =>
      this.commands.command(device, address.trim(), command, model, temp.trim(), wind);
    const failed = (_: string, failure: unknown) => {
      const heading = failure instanceof Refusal ? '发送失败' : '发送异常';
      void this.message.toast(`${heading}:${changeFailureText(failure)}`);
    };
    // Must be the same name that `switches` passes to `isUnderWay`, or the button would not notice
    // its own command. Automatic is called `'0'`, a start for instance `["1","25","2"]`, so the
    // two can't be confused. A stop takes no name.
    const name = settings ? startOf(settings) : command;
    const accepted =
      command === '2'
        ? await this.page.stop(unit, send, failed)
        : await this.page.command(unit, { name, send }, failed);
    // Acceptance does not change the status shown in the list, which is why the text asks for a
    // refresh.
    if (accepted) void this.message.toast('发送成功，请刷新状态');
  }
}

/** Names a start by its settings: with other settings it is another command, which is sent, too. */
const startOf = ({ model, temp, wind }: IrSettings) => JSON.stringify([model, temp, wind]);
