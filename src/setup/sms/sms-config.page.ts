/*
 * Loads the alarm file of a device into SmsEditor, shows its zones and users under two tabs, and
 * sends the edited whole back. The editor is provided here, so the page and the components inside
 * it work on one instance. A reading goes through readConfig to take, which replaces the editor's
 * data. Submitting first stores the open forms, then hands over a Save whose merge step settles
 * what the device holds by then.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal, changeFailureText } from '@core/failure';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Reading } from '@core/reading';
import { Save } from '@core/save-onto';
import { MachineFileQueryService, MachineFileWriteService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { homeOf } from '../device-home';
import { setup } from '../setup.texts';
import {
  NO_SMS_CONFIG,
  SMS_CONFIG_FILE,
  SmsConfig,
  meaningOf,
  mergeSmsConfig,
  readSmsConfig,
} from './sms-config';
import { smsConfig } from './sms-config.texts';
import { SmsDevicesComponent } from './sms-devices.component';
import { SmsEditor } from './sms-editor';
import { SmsUsersComponent } from './sms-users.component';

/** Says about which greenhouse zones a site sends text messages, and to whom. */
@Component({
  selector: 'app-sms-config',
  imports: [
    IonContent,
    IonFooter,
    TabsComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    SmsDevicesComponent,
    SmsUsersComponent,
  ],
  providers: [DEVICE_PAGE, MachineFileQueryService, MachineFileWriteService, SmsEditor],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back(home())" />
    <ion-content>
      <div class="page" [inert]="reading.state() === 'under way' || page.isSaving()">
        @if (reading.state() !== 'done') {
          <section class="card">
            <app-reading-notice [reading]="reading.state()" (again)="refreshData()" />
          </section>
        }
        <app-tabs [tabs]="tabs" [open]="tab()" (openChange)="open($event)" />
        @if (tab() === 'devices') {
          <app-sms-devices />
        } @else {
          <app-sms-users />
        }
      </div>
    </ion-content>
    <ion-footer><app-rule-actions [actions]="actions()" /></ion-footer>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class SmsConfigPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly files = inject(MachineFileQueryService);
  private readonly writer = inject(MachineFileWriteService);
  private readonly editor = inject(SmsEditor);

  protected readonly uis = textsOf(smsConfig);
  protected readonly home = computed(() => homeOf(this.page.device()));
  protected readonly reading = new Reading();
  /** As this page has sent it, perhaps without an answer: it may have arrived after all. */
  private readonly sent = this.page.perDevice<SmsConfig | undefined>(() => undefined);
  protected readonly tabs = [
    { value: 'devices', text: this.uis.devices },
    { value: 'users', text: this.uis.users },
  ] as const;
  protected readonly tab = this.page.perDevice<'devices' | 'users'>(() => 'devices');

  /**
   * Both are disabled while saving, so that a refresh cannot replace the data that is being sent.
   * Submitting also waits for a finished reading, since until then the editor may hold only the
   * empty configuration.
   */
  protected readonly actions = computed<readonly RuleAction[]>(() => [
    {
      text: this.uis.submit,
      run: () => this.submit(),
      disabled: this.reading.state() !== 'done' || this.page.isSaving(),
    },
    {
      text: this.uis.refresh,
      run: () => this.refreshData(),
      disabled: this.reading.state() === 'under way' || this.page.isSaving(),
    },
  ]);

  constructor() {
    this.page.whenOpened(() => {
      void this.refreshData();
    });
  }

  protected open(tab: 'devices' | 'users'): void {
    this.tab.set(tab);
    // Reverts what is typed but not stored; entries already saved into the editor's data stay.
    this.editor.closeEditors();
  }

  protected async refreshData(): Promise<void> {
    await this.reading.read(
      () => this.page.readToEdit((device) => this.readConfig(device)),
      (config) => {
        this.take(config ?? NO_SMS_CONFIG);
        if (!config) void this.message.toast(this.uis.noFile);
      },
      (why) => void this.message.toast(this.uis.notRead + why),
    );
  }

  /** Nothing when the device has no such file yet. */
  private async readConfig(device: Device): Promise<SmsConfig | undefined> {
    // Only blank text counts as a missing file. Anything else goes to readSmsConfig, which throws
    // when it is no JSON object or its lists hold something other than records, so a damaged file
    // is not mistaken for an empty one.
    const text = await this.files.queryJson(device, SMS_CONFIG_FILE);
    return text.trim() === '' ? undefined : readSmsConfig(text);
  }

  private take(config: SmsConfig): void {
    // Kept any longer, the earlier text would let a later submit take that state for its own and
    // write over it without merging.
    this.sent.set(undefined);
    this.editor.replace(config);
  }

  private async submit(): Promise<void> {
    // The visitor check comes first because saveOpenForms already changes the editor's data. Both
    // must precede data(), or what is still typed would be missing from config.
    if (this.page.refusesVisitor(textsOf(setup).visitor) || !this.editor.saveOpenForms()) return;
    const config = this.editor.data();
    const before = this.editor.before();
    // States that need no merging when found on the device. If the edits began from A and B was
    // sent without an answer, submitting C may meet A or B, and C is written as it is.
    const own = [before, this.sent() ?? config].map(meaningOf);
    // Noted before sending, so that it is still known when the answer gets lost, but after own,
    // which needs the previous one.
    this.sent.set(config);
    const save: Save<SmsConfig> = {
      path: SMS_CONFIG_FILE,
      read: async (device) => (await this.readConfig(device)) ?? NO_SMS_CONFIG,
      merge: (present, winner) => {
        // The comparison leaves out the color of a line, so another program marking a line as
        // chosen is no foreign change.
        if (own.includes(meaningOf(present))) return { file: config };
        const versions = { before, mine: config, theirs: present };
        const { file, disputed } = mergeSmsConfig(versions, winner);
        const event = this.uis.changedElsewhere + disputed.join(', ');
        return { file, disputed: disputed.length > 0 ? event : '' };
      },
      text: meaningOf,
      // The file is written with its colors; meaningOf serves for comparing only.
      write: (device, file) => this.writer.send(device, JSON.stringify(file), SMS_CONFIG_FILE),
    };
    const saved = await this.editor.whileSaving(() =>
      this.page.saveOnto(save, (_, failure) => {
        const header = failure instanceof Refusal ? this.uis.refused : this.uis.failed;
        void this.message.mention(header, changeFailureText(failure));
      }),
    );
    // The editor keeps its data after a failure, and sent stays noted for the next attempt.
    if (!saved) return;
    // The forms stay open where nobody else has changed anything.
    if (saved.file !== config) this.take(saved.file);
    if (saved.winner === 'mine') void this.message.mention('OK', this.uis.accepted);
  }
}
