/*
 * Shows a form that the device itself describes and sends the entries back to it. Opening signs in
 * where needed, then reads the description and the stored values in one go; `stored` keeps those
 * values as the state that editing began from, and `typed` holds the fields as the user changes
 * them. Saving checks the fields first and then takes one of two ways: a command made from all
 * keyed fields, or a file that is merged with what the device has by then.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { caretEntries } from '@core/codec/caret-text';
import { Refusal, changeFailureText } from '@core/failure';
import { Device, leavesFolder } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { Reading } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import {
  MachineFileQueryService,
  MachineFileWriteService,
  MemoryUpdateService,
} from '@core/services/machine-files';
import { ScreenCommands } from '@core/services/screen-commands';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { homeOf } from '../device-home';
import { setup } from '../setup.texts';
import {
  FilledField,
  FormDescription,
  commandText,
  faultOf,
  fillFields,
  hasOddLength,
  readDescription,
  valuesText,
  withEntry,
  withTypedValues,
} from './form-description';

/**
 * `breaks` and `number` must be spelled like the results of `faultOf`, since `onSave` looks the
 * message up by that result.
 */
const deviceForm = {
  head: ['水培蔬菜配置', 'Hydroponics'],
  basename: ['基本配置项', 'Basic settings'],
  notRead: ['取界面配置失败：', 'The form could not be read: '],
  noSuchForm: ['地址中的文件名不正确', 'The address names no form'],
  changedElsewhere: [
    '以下内容在您编辑期间已被他人修改：',
    'These values were changed by somebody else while you were editing: ',
  ],
  done: ['成功提交', 'Submitted'],
  refused: ['提交失败,code=', 'Not submitted, code='],
  failed: ['提交失败：', 'Not submitted: '],
  length: ['长度不符合要求', 'The length does not fit'],
  breaks: ['内容不能包含 ^ = # , |：', 'Entries may not contain ^ = # , | : '],
  number: ['请输入有效的数字：', 'Enter a valid number: '],
} as const satisfies TextSection;

/** A form that the device describes, whose values go into a file or straight into its memory. */
@Component({
  selector: 'app-system-config',
  imports: [
    IonContent,
    ChoiceComponent,
    CommandButtonComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
  ],
  providers: [
    DEVICE_PAGE,
    DeviceAuthService,
    MachineFileQueryService,
    MachineFileWriteService,
    MemoryUpdateService,
    ScreenCommands,
  ],
  templateUrl: './system-config.page.html',
  styleUrl: '../../core/ui/cards.scss',
})
export class SystemConfigPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly files = inject(MachineFileQueryService);
  private readonly writer = inject(MachineFileWriteService);
  private readonly commands = inject(ScreenCommands);

  protected readonly uis = textsOf(deviceForm);
  protected readonly common = textsOf(setup);
  /** The file with the device's form, and the base name of the one with its values. */
  private readonly configname = computed(() => this.page.query().get('configname') ?? '');
  private readonly initname = computed(() => this.page.query().get('initname') ?? '');
  /**
   * With `initname` "pump" this is `config/init/pump.properties`.
   */
  private readonly valuesPath = computed(() => `config/init/${this.initname()}.properties`);

  protected readonly reading = new Reading();
  /**
   * Stands in until a description is read. Its empty `base` gives no fields, and `onSave` does
   * nothing without fields.
   */
  protected readonly config_data = this.page.perDevice<FormDescription>(() => ({
    head: this.uis.head,
    basename: this.uis.basename,
    isCommand: true,
    base: [],
  }));
  /**
   * The entries as last read or saved, remarks included. A save compares them with the device's
   * present ones to find what somebody else has changed.
   */
  private readonly stored = this.page.perDevice<ReadonlyMap<string, string>>(() => new Map());
  private readonly typed = new EntryForm<readonly FilledField[]>(() => [], {
    stored: (fields) => fields.map(({ shown }) => shown),
  });
  protected readonly fields = this.typed.fields;
  /**
   * A save runs either through the page or through the screen commands, so both have to be idle.
   */
  protected readonly isBusy = computed(() => this.page.isSaving() || this.commands.isUnderWay());

  constructor() {
    this.page.whenOpened(() => {
      void this.initOpenPage();
    });
  }

  protected async initOpenPage(): Promise<void> {
    const isCurrent = this.page.moment();
    // Both names are fixed before anything is awaited, so the description and the values come from
    // the same query.
    const configname = this.configname();
    const valuesPath = this.valuesPath();
    await this.reading.read(
      () =>
        this.page.readToEdit(async (device) => {
          // Has to come before the sign-in and the reads, as the name is taken from the address
          // and goes into the path unaltered.
          if (leavesFolder(this.initname())) throw this.uis.noSuchForm;
          await this.signIn(device, isCurrent);
          const form = await this.files.queryDescription(device, configname);
          const stored = caretEntries(await this.files.read(device, valuesPath));
          // A text that is no description throws here, before any state is set, so a new form
          // never stands beside old values.
          return { description: readDescription(form), stored };
        }),
      ({ description, stored }) => {
        this.config_data.set(description);
        this.stored.set(stored);
        // Filled from the same entries that `stored` has just received; the merge on saving relies
        // on the two belonging together.
        this.typed.open(fillFields(description.base, stored));
      },
      (why) => void this.message.toast(this.uis.notRead + why),
    );
  }

  /** Only greenhouse controllers and machines have a sign-in. Their series begin with 1 or 2. */
  private async signIn(device: Device, isCurrent: () => boolean): Promise<void> {
    if (!/^[12]/.test(device.series)) return;
    await this.auth.signInOrLeave(device, device.kind, isCurrent);
  }

  /**
   * `place` counts headings too, as it is the index in the whole list of fields. `withEntry` also
   * clears the field's `stored`, which marks it as typed for the checks and the merge.
   */
  protected type(place: number, text: string): void {
    this.fields.update((fields) => withEntry(fields, place, text));
  }

  /**
   * A hint only: `onSave` does not ask for it. Values as the device stored them and the form's own
   * defaults are never marked, even if their length is odd.
   */
  protected lengthFault(field: FilledField): string | undefined {
    return field.stored === undefined && field.shown !== field.value && hasOddLength(field)
      ? this.uis.length
      : undefined;
  }

  protected async onSave(): Promise<void> {
    const fields = this.fields();
    const { isCommand, basename } = this.config_data();
    if (fields.length === 0 || this.isBusy()) return;
    // The first fault ends the attempt before anything is sent, and the message names its field.
    for (const field of fields) {
      const fault = faultOf(field, isCommand);
      if (!fault) continue;
      void this.message.toast(this.uis[fault] + field.disc);
      return;
    }
    // The command carries all fields that have a key, changed or not: an untouched "15.55 # EC" of
    // field 0.2 goes out as `{{0.2}}_15.55,`.
    const command = async () =>
      (await this.commands.send(commandText(fields), basename)) || undefined;
    if (isCommand) await this.typed.whileSaving(command);
    else await this.saveValues();
  }

  private async saveValues(): Promise<void> {
    if (this.page.refusesVisitor(this.common.visitor)) return;
    const path = this.valuesPath();
    const { base } = this.config_data();
    // Taken before the save starts, as the user may go on typing during it. `typed` is needed
    // again afterwards to tell newer entries from saved ones.
    const [before, typed] = [this.stored(), this.fields()];
    const saved = await this.typed.whileSaving(() =>
      this.page.saveOnto<ReadonlyMap<string, string>>(
        {
          path,
          read: async (device) => caretEntries(await this.files.read(device, path)),
          // Say field 1 has scale 10 and was 15, the device now has 20, and 1.8 was typed. If
          // "mine" wins, the file gets 18; otherwise it stays as the device has it, with 20.
          // Either way the field is named as disputed. Entries without a field are carried over
          // from `present`.
          merge: (present, winner) => {
            const { fields, clashes } = withTypedValues(present, before, typed);
            return {
              file: winner === 'mine' ? caretEntries(valuesText(fields, present)) : present,
              disputed: clashes.length > 0 ? this.uis.changedElsewhere + clashes.join(', ') : '',
            };
          },
          // The merged entries are scaled already. Without fields `valuesText` only joins them, so
          // 18 stays 18 and is not multiplied once more.
          text: (values) => valuesText([], values),
          write: (device, values) => this.writer.send(device, valuesText([], values), path),
        },
        (_, failure) => {
          // A refusal has a code and a reason to show; other failures get their text from
          // `changeFailureText`.
          const reason =
            failure instanceof Refusal
              ? `${this.uis.refused}${failure.code},${failure.reason}`
              : changeFailureText(failure, this.uis.failed);
          void this.message.toast(reason);
        },
      ),
    );
    // Without a result `stored` and the entries stay as they are, so a further attempt still
    // compares with the right starting point.
    if (!saved) return;
    this.stored.set(saved.file);
    // Fresh fields that have their `stored` again. The update below puts them in wherever the
    // field is still the very object in `typed`; `withEntry` makes a new object for a changed
    // place, so later typing is told by identity, not by text.
    const present = fillFields(base, saved.file);
    this.typed.markSaved(present);
    // What was typed meanwhile stays.
    this.fields.update((fields) =>
      fields.map((field, i) => (field === typed[i] ? present[i]! : field)),
    );
    // If the device's values won, nothing of the user's was stored, and success is not announced.
    if (saved.winner === 'mine') void this.message.toast(this.uis.done);
  }

  protected onBack(): void {
    this.page.back(homeOf(this.page.device()));
  }
}
