import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { isSpareName, nameAt } from '@core/outputs/names';
import { Curtain, CurtainField, OutputField, isCurtain, outputOf } from '@core/outputs/outputs';
import { POSITION_CODES, PositionCode, positionPercent } from '@core/outputs/position-code';
import { Reading } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { halfAuto } from './half-auto.texts';
import { CURTAIN_ROWS, SWITCH_ROWS } from './rows';
import {
  Draft,
  EMPTY_DRAFT,
  Entry,
  TemporarySwitch,
  draftFrom,
  settingsOf,
  withCurtainSwitched,
  withSentRemembered,
} from './settings';
import { TemporaryControl, TemporaryControlService } from './temporary-control.service';

/** Overrides the automatic control of one zone with thresholds and positions of the user's. */
@Component({
  selector: 'app-half-auto',
  imports: [
    IonContent,
    IonButton,
    ChoiceComponent,
    PageHeaderComponent,
    CommandButtonComponent,
    InputFieldComponent,
    OutputSwitchComponent,
    NamingNoticeComponent,
    ReadingNoticeComponent,
  ],
  providers: [DEVICE_PAGE, DeviceAuthService, TemporaryControlService],
  templateUrl: './half-auto.page.html',
  styleUrls: ['../../core/ui/cards.scss', './half-auto.page.scss'],
})
export class HalfAutoPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly control = inject(TemporaryControlService);

  protected readonly uis = textsOf(halfAuto);
  protected readonly curtains = CURTAIN_ROWS.map((field): Curtain => outputOf(field));
  protected readonly positions = POSITION_CODES.map((code) => ({
    value: code,
    text: this.textOf(code),
  }));
  protected readonly switches = SWITCH_ROWS;
  protected readonly thresholds: readonly { entry: Entry; label: string; unit: string }[] = [
    { entry: 'temperature', label: this.uis.temperature, unit: '℃' },
    { entry: 'humidity', label: this.uis.wet, unit: '%' },
    { entry: 'cancelTemperature', label: this.uis.retracement, unit: '℃' },
    { entry: 'cancelHumidity', label: this.uis.retracement, unit: '%' },
  ];
  protected readonly cycle: readonly { entry: Entry; label: string }[] = [
    { entry: 'runSeconds', label: this.uis.once },
    { entry: 'breakSeconds', label: this.uis.Cycle_interval },
  ];

  protected readonly zone = this.page.device;
  protected readonly reading = new Reading();
  protected readonly draft = this.page.perDevice<Draft>(() => EMPTY_DRAFT);
  protected readonly running = this.page.perDevice(() => false);
  /** The settings that the controller has. */
  private readonly confirmed = signal<Draft>(EMPTY_DRAFT);
  /** While a control runs, the screen must not show a change as if the controller had it. */
  protected readonly hasEdits = computed(
    () => this.running() && JSON.stringify(this.draft()) !== JSON.stringify(this.confirmed()),
  );
  protected readonly underWay = this.page.perDevice<'start or end' | 'update' | undefined>(
    () => undefined,
  );

  protected readonly isLocked = computed(
    () => this.reading.state() !== 'done' || !!this.underWay(),
  );
  protected readonly mayStartOrEnd = computed(() => this.reading.allowsStartOrStop(this.running()));

  constructor() {
    this.page.whenOpened(() => {
      void this.page.loadNames();
      void this.auth.signInOrLeave(this.zone(), 'greenhouse', this.page.moment());
      this.underWay.set(undefined);
      void this.read();
    });
    this.page.whenLeft(() => this.reading.cancel());
  }

  protected nameOf(field: OutputField): string {
    return nameAt(this.page.deviceNames(), outputOf(field).nameIndex);
  }

  /** What has no name moves nobody knows what. The last five curtains are not there on every site. */
  protected isUnused(field: OutputField): boolean {
    const output = outputOf(field);
    const name = this.page.deviceNames()[output.nameIndex]?.trim() ?? '';
    return name === '' || (isCurtain(output) && output.number >= 7 && isSpareName(name));
  }

  protected type(entry: Entry, text: string): void {
    this.draft.update((draft) => ({ ...draft, entries: { ...draft.entries, [entry]: text } }));
  }

  protected switchOutput(field: TemporarySwitch): void {
    this.draft.update((draft) => {
      const switches = { ...draft.switches, [field]: !draft.switches[field] };
      return { ...draft, switches };
    });
  }

  protected switchCurtain(field: CurtainField): void {
    this.draft.update((draft) => withCurtainSwitched(draft, field));
  }

  protected select(field: CurtainField, value: PositionCode): void {
    this.draft.update((draft) => {
      const curtain = { ...draft.curtains[field], value };
      return { ...draft, curtains: { ...draft.curtains, [field]: curtain } };
    });
  }

  protected async AddControlButton_clickHandler(): Promise<void> {
    if (this.underWay() || this.page.refusesVisitor(this.uis.info5)) return;
    if (!this.running()) return this.startControl('start or end');
    const isEnded = await this.send('start or end', (zone) => this.control.endControl(zone), [
      this.uis.info8,
      this.uis.info9,
    ]);
    if (isEnded) this.running.set(false);
  }

  protected async button_update_clickHandler(): Promise<void> {
    if (!this.page.refusesVisitor(this.uis.info5)) await this.startControl('update');
  }

  private async startControl(what: 'start or end' | 'update'): Promise<void> {
    const settings = settingsOf(this.draft());
    if ('refused' in settings) {
      const { refused } = settings;
      if (refused === 'position') void this.message.mention(this.uis.info6, '');
      else void this.message.mention(this.uis.noNumber, this.labelOf(refused));
      return;
    }
    const isStarted = await this.send(what, (zone) => this.control.startControl(zone, settings), [
      this.uis.info3,
      this.uis.info4,
    ]);
    if (!isStarted) return;
    this.draft.update(withSentRemembered);
    this.confirmed.set(this.draft());
    this.running.set(true);
  }

  /** True when the controller has confirmed; a refusal is shown. */
  private async send(
    what: 'start or end' | 'update',
    command: (zone: Device) => Promise<TemporaryControl>,
    [noData, otherwise]: readonly [string, string],
  ): Promise<boolean> {
    if (this.underWay()) return false;
    this.underWay.set(what);
    let isLost = false;
    const sent = await this.page.send(command, (why) => {
      isLost = true;
      void this.message.mention(otherwise, why);
    });
    if (isLost) void this.read();
    if (!sent && !isLost) return false;
    this.underWay.set(undefined);
    if (!sent) return false;
    const { responseCode } = sent.value;
    if (responseCode === '00') return true;
    void this.message.mention(responseCode === '04' ? noData : otherwise, '');
    return false;
  }

  private async read(): Promise<void> {
    await this.reading.read(
      () => this.control.query(this.zone()),
      // A controller that never ran a temporary control answers with another code than "00".
      ({ running, settings }) => {
        this.running.set(running);
        this.draft.update((draft) => draftFrom(settings, draft));
        this.confirmed.set(this.draft());
      },
    );
  }

  private labelOf(entry: Entry): string {
    return [...this.thresholds, ...this.cycle].find((one) => one.entry === entry)?.label ?? '';
  }

  private textOf(code: PositionCode): string {
    const percent = positionPercent(code);
    if (percent === undefined) return this.uis.irrelevant;
    return percent === 0 ? '0 %' : `${percent}%`;
  }
}
