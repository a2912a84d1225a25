import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { Accepted, commandOrderOf } from '@core/command-order';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { isSpareName, nameAt } from '@core/outputs/names';
import { Curtain, CurtainField, OutputField, isCurtain, outputOf } from '@core/outputs/outputs';
import { POSITION_CODES, PositionCode, positionPercent } from '@core/outputs/position-code';
import { Latest } from '@core/polling';
import { Reading } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter, changeFailureText } from '@core/ui/alert-toast-presenter';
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

type Command = 'start' | 'end' | 'update';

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
  /** Nobody knows before a start is confirmed, nor when the zone can't be read. */
  private readonly state = this.page.perDevice<'idle' | 'running' | 'unknown'>(() => 'idle');
  protected readonly running = computed(() => this.state() === 'running');
  protected readonly offersEnd = computed(() => this.state() !== 'idle');
  /** The settings that the controller has. */
  private readonly confirmed = this.page.perDevice<Draft>(() => EMPTY_DRAFT);
  private readonly isEdited = computed(
    () => JSON.stringify(this.draft()) !== JSON.stringify(this.confirmed()),
  );
  /** While a control runs, the screen must not show a change as if the controller had it. */
  protected readonly hasEdits = computed(() => this.running() && this.isEdited());
  protected readonly underWay = this.page.perDevice<Command | undefined>(() => undefined);
  private readonly commands = new Latest();

  protected readonly isLocked = computed(
    () => this.reading.state() !== 'done' || !!this.underWay(),
  );
  protected readonly mayStartOrEnd = computed(
    () => this.offersEnd() || this.reading.state() === 'done',
  );

  constructor() {
    this.page.whenOpened(() => {
      void this.page.loadNames();
      void this.auth.signInOrLeave(this.zone(), 'greenhouse', this.page.moment());
      this.underWay.set(undefined);
      void this.read();
    });
    this.page.whenChanged(() => {
      if (!this.underWay()) void this.read();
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
    if (this.page.refusesVisitor(this.uis.info5)) return;
    if (!this.offersEnd()) return this.startControl('start');
    if (this.underWay() === 'end') return;
    this.reading.cancel();
    const isCurrent = this.begin('end');
    const end = (zone: Device) =>
      commandOrderOf(zone, 'temporary').stop(() => this.control.endControl(zone));
    const isEnded = await this.send(end, isCurrent, [this.uis.info8, this.uis.info9]);
    if (!isCurrent()) return;
    if (isEnded) this.state.set('idle');
    if (!isEnded || this.reading.state() !== 'done') await this.read();
    if (isCurrent()) this.underWay.set(undefined);
  }

  protected async button_update_clickHandler(): Promise<void> {
    if (!this.page.refusesVisitor(this.uis.info5)) await this.startControl('update');
  }

  private async startControl(what: 'start' | 'update'): Promise<void> {
    if (this.underWay()) return;
    const settings = settingsOf(this.draft());
    if ('refused' in settings) {
      const { refused } = settings;
      if (refused === 'position') void this.message.mention(this.uis.info6, '');
      else void this.message.mention(this.uis.noNumber, this.labelOf(refused));
      return;
    }
    const isCurrent = this.begin(what);
    if (what === 'start') this.state.set('unknown');
    const start = (zone: Device) =>
      commandOrderOf(zone, 'temporary').start(what, () =>
        this.control.startControl(zone, settings),
      );
    const isStarted = await this.send(start, isCurrent, [this.uis.info3, this.uis.info4]);
    if (!isCurrent()) return;
    if (isStarted) {
      this.draft.update(withSentRemembered);
      this.confirmed.set(this.draft());
      this.state.set('running');
    } else await this.read();
    if (isCurrent()) this.underWay.set(undefined);
  }

  /** Gives what tells whether the command still counts: a later one, or leaving the page, ends it. */
  private begin(what: Command): () => boolean {
    this.underWay.set(what);
    const [isNewest, isVisit] = [this.commands.next(), this.page.moment()];
    return () => isNewest() && isVisit();
  }

  /** True when the controller has confirmed; a refusal is shown. */
  private async send(
    command: (zone: Device) => Promise<Accepted<TemporaryControl>>,
    isCurrent: () => boolean,
    [noData, otherwise]: readonly [string, string],
  ): Promise<boolean> {
    try {
      const reply = (await command(this.zone()))?.value;
      if (!reply || reply.responseCode === '00') return !!reply;
      void this.message.mention(reply.responseCode === '04' ? noData : otherwise, '');
    } catch (failure) {
      // A start that was ended meanwhile has nothing more to say.
      const isStopped = !isCurrent() && this.underWay() === 'end';
      if (!isStopped) void this.message.toast(changeFailureText(failure, `${otherwise}\n`));
    }
    return false;
  }

  private async read(): Promise<void> {
    await this.reading.read(
      () => this.control.query(this.zone()),
      // A controller that never ran a temporary control answers with another code than "00".
      ({ running, settings }) => {
        const read = draftFrom(settings, this.draft());
        // What was typed meanwhile stays.
        if (!this.isEdited()) this.draft.set(read);
        this.confirmed.set(read);
        this.state.set(running ? 'running' : 'idle');
      },
      () => this.state.set('unknown'),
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
