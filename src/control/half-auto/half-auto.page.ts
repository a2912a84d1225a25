import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { Accepted, CommandOrder, commandOrderOf } from '@core/command-order';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { isSpareName, nameAt } from '@core/outputs/names';
import { Curtain, CurtainField, OutputField, isCurtain, outputOf } from '@core/outputs/outputs';
import { POSITION_CODES, PositionCode, positionPercent } from '@core/outputs/position-code';
import { Reading } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { changeFailureText } from '@core/failure';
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
  withEdits,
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
  protected readonly order = computed(() => commandOrderOf(this.zone(), 'temporary'));

  /** What moves is set only under the names that the controller has told. */
  protected readonly isLocked = computed(
    () => this.reading.state() !== 'done' || this.page.naming() !== 'done',
  );

  protected readonly mayStartOrEnd = computed(() => this.offersEnd() || !this.isLocked());

  constructor() {
    this.page.whenOpened(() => {
      void this.page.loadNames();
      void this.auth.signInOrLeave(this.zone(), 'greenhouse', this.page.moment());
      void this.read();
    });
    this.page.whenChanged(() => {
      if (!this.order().isBusy()) void this.read();
    });
    this.page.whenLeft(() => this.reading.cancel());
  }

  protected nameOf(field: OutputField): string {
    return nameAt(this.page.toldNames().devices, outputOf(field).nameIndex);
  }

  /** What has no name moves nobody knows what. The last five curtains are not there on every site. */
  protected isUnused(field: OutputField): boolean {
    const output = outputOf(field);
    const name = this.page.toldNames().devices[output.nameIndex]?.trim() ?? '';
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
    if (this.offersEnd()) await this.endControl();
    else await this.startControl('start');
  }

  protected async button_update_clickHandler(): Promise<void> {
    if (!this.page.refusesVisitor(this.uis.info5)) await this.startControl('update');
  }

  /** Sends what was changed here onto what the controller has then: a colleague may have changed the rest. */
  private async startControl(what: 'start' | 'update'): Promise<void> {
    const [before, tapped] = [this.confirmed(), this.draft()];
    const settings = settingsOf(tapped);
    if ('refused' in settings) {
      const { refused } = settings;
      if (refused === 'position') void this.message.mention(this.uis.info6, '');
      else void this.message.mention(this.uis.noNumber, this.labelOf(refused));
      return;
    }
    if (what === 'start') this.state.set('unknown');
    const texts = [this.uis.info3, this.uis.info4] as const;
    const start = async (zone: Device, now: TemporaryControl) => {
      if (what === 'update' && !now.running) throw this.uis.ended;
      const theirs = draftFrom(now.settings, tapped);
      const draft = now.running ? withEdits(theirs, before, tapped) : tapped;
      const present = settingsOf(draft);
      if ('refused' in present) throw this.uis.info6;
      accept(await this.control.startControl(zone, present), texts);
      return withSentRemembered(draft);
    };
    const failure = await this.send(
      (zone, order) =>
        order.start(
          what,
          (now: TemporaryControl) => start(zone, now),
          () => this.control.query(zone),
        ),
      (sent) => {
        this.draft.update((typed) => withEdits(sent, tapped, typed));
        this.confirmed.set(sent);
        this.state.set('running');
      },
      texts,
    );
    const isEnded = failure === this.uis.ended;
    if (isEnded && (await this.page.ask(this.uis.ended, this.uis.startAgain))) {
      await this.startControl('start');
    }
  }

  private async endControl(): Promise<void> {
    this.reading.cancel();
    const texts = [this.uis.info8, this.uis.info9] as const;
    await this.send(
      (zone, order) => order.stop(async () => accept(await this.control.endControl(zone), texts)),
      () => this.state.set('idle'),
      texts,
    );
  }

  /** Gives why it failed, which is shown unless it leads to a question. */
  private async send<T>(
    command: (zone: Device, order: CommandOrder) => Promise<Accepted<T>>,
    take: (value: T) => void,
    texts: Refusals,
  ): Promise<string | undefined> {
    const isCurrent = this.page.moment();
    let failed: string | undefined;
    const answer = await this.page.change(
      (zone) => command(zone, this.order()),
      (why, failure) => {
        failed = why;
        this.state.set('unknown');
        if (texts.includes(why)) void this.message.mention(why, '');
        else if (why !== this.uis.ended) {
          void this.message.toast(changeFailureText(failure, `${texts[1]}\n`));
        }
      },
    );
    if (answer?.value) take(answer.value.value);
    if (!isCurrent()) return undefined;
    // What no command has told by now, only the controller can tell.
    const isKnown = this.state() !== 'unknown' && this.reading.state() === 'done';
    if (!isKnown && !this.order().isBusy()) await this.read();
    return failed;
  }

  protected async read(): Promise<void> {
    await this.reading.read(
      () => this.control.query(this.zone()),
      // A controller that never ran a temporary control answers with another code than "00".
      ({ running, settings }) => {
        const read = draftFrom(settings, this.draft());
        this.draft.update((draft) => withEdits(read, this.confirmed(), draft));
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

/** What is said when the controller has no such zone, and for any other refusal. */
type Refusals = readonly [noZone: string, other: string];

function accept({ responseCode }: TemporaryControl, [noZone, other]: Refusals): void {
  if (responseCode !== '00') throw responseCode === '04' ? noZone : other;
}
