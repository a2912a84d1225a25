import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { textsOf } from '@core/i18n/language';
import { isSpareName, nameAt } from '@core/outputs/names';
import { Curtain, CurtainField, OutputField, outputOf } from '@core/outputs/outputs';
import { POSITION_CODES, PositionCode, positionPercent } from '@core/outputs/position-code';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { NameConfigService } from '@core/services/name-config';
import {
  DeviceQuery,
  deviceQueryParams,
  readDeviceQuery,
  selectedDevice,
} from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { TransportService, leaveForSignIn } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CommandButtonComponent } from '../widgets/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { OutputSwitchComponent } from '../widgets/output-switch.component';
import {
  Reading,
  ReadingNoticeComponent,
  mayStartOrStop,
} from '../widgets/reading-notice.component';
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
    ReadingNoticeComponent,
  ],
  providers: [
    TransportService,
    TemporaryControlService,
    DeviceAuthService,
    ConfigFileQueryService,
    NameConfigService,
  ],
  templateUrl: './half-auto.page.html',
  styleUrls: ['../../core/ui/cards.scss', './half-auto.page.scss'],
})
export class HalfAutoPage {
  private readonly nav = inject(NavController);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly names = inject(NameConfigService);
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

  protected readonly zone = signal(readDeviceQuery(inject(ActivatedRoute).snapshot.queryParamMap));
  private isShown = false;
  private readonly latestReading = new Latest();

  protected readonly reading = signal<Reading>('under way');
  protected readonly draft = signal<Draft>(EMPTY_DRAFT);
  protected readonly running = signal(false);
  /** The settings that the controller has. */
  private readonly confirmed = signal<Draft>(EMPTY_DRAFT);
  /** While a control runs, the screen must not show a change as if the controller had it. */
  protected readonly hasEdits = computed(
    () => this.running() && JSON.stringify(this.draft()) !== JSON.stringify(this.confirmed()),
  );
  protected readonly underWay = signal<'start or end' | 'update' | undefined>(undefined);

  protected readonly isLocked = computed(() => this.reading() !== 'done' || !!this.underWay());
  protected readonly mayStartOrEnd = computed(() => mayStartOrStop(this.reading(), this.running()));

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.zone.set(readDeviceQuery(query));
        this.draft.set(EMPTY_DRAFT);
        this.underWay.set(undefined);
        if (this.isShown) this.open();
      });
  }

  protected nameOf(field: OutputField): string {
    return nameAt(this.session.getDeviceName(), outputOf(field).nameIndex);
  }

  /** The last five curtains are not there on every site. */
  protected isSpare(curtain: Curtain): boolean {
    return curtain.number >= 7 && isSpareName(this.nameOf(curtain.field));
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
    if (this.underWay() || this.refusesVisitor()) return;
    if (!this.running()) return this.startControl('start or end');
    const isEnded = await this.send('start or end', (zone) => this.control.endControl(zone), [
      this.uis.info8,
      this.uis.info9,
    ]);
    if (isEnded) this.running.set(false);
  }

  protected async button_update_clickHandler(): Promise<void> {
    if (!this.refusesVisitor()) await this.startControl('update');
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
    command: (zone: DeviceQuery) => Promise<TemporaryControl>,
    [noData, otherwise]: readonly [string, string],
  ): Promise<boolean> {
    if (this.underWay()) return false;
    this.underWay.set(what);
    const zone = this.zone();
    const isCurrent = () => zone === this.zone();
    try {
      const { responseCode } = await command(zone);
      if (!isCurrent()) return false;
      if (responseCode === '00') return true;
      void this.message.mention(responseCode === '04' ? noData : otherwise, '');
    } catch (failure) {
      if (isCurrent()) void this.message.mention(otherwise, failureText(failure));
    } finally {
      if (isCurrent()) this.underWay.set(undefined);
    }
    return false;
  }

  protected onBack(): void {
    const queryParams = deviceQueryParams(this.zone());
    void this.nav.navigateBack('/house-detail', { queryParams });
  }

  protected other_switcher_clickHandler(): void {
    const queryParams = deviceQueryParams(this.zone());
    void this.nav.navigateForward('/manual-command', { queryParams });
  }

  protected open(): void {
    const zone = this.zone();
    this.session.setDevseSsion(zone);
    selectedDevice.write(zone);
    this.names.AndLoadNameConfig().catch(() => undefined);
    void this.signIn(zone);
    void this.read(zone);
  }

  private async signIn({ series }: DeviceQuery): Promise<void> {
    if (this.auth.checkDeviceAuth(series)) return;
    await this.auth
      .loginDevice(series, '0')
      .catch(() => leaveForSignIn('签到错误\n设备用户检测错误，请重新登陆!'));
  }

  private async read(zone: DeviceQuery): Promise<void> {
    const isCurrent = this.latestReading.next();
    this.reading.set('under way');
    try {
      const { responseCode, running, settings } = await this.control.query(zone);
      if (!isCurrent()) return;
      if (responseCode === '04') throw this.uis.noData;
      if (responseCode !== '00') throw `code=${responseCode}`;
      this.running.set(running);
      this.draft.update((draft) => draftFrom(settings, draft));
      this.confirmed.set(this.draft());
      this.reading.set('done');
    } catch (failure) {
      if (isCurrent()) this.reading.set({ failure: failureText(failure) });
    }
  }

  private refusesVisitor(): boolean {
    const isVisitor = this.session.isVisitor(this.zone().series);
    if (isVisitor) void this.message.mention(this.uis.info5, '');
    return isVisitor;
  }

  private labelOf(entry: Entry): string {
    return [...this.thresholds, ...this.cycle].find((one) => one.entry === entry)?.label ?? '';
  }

  private textOf(code: PositionCode): string {
    const percent = positionPercent(code);
    if (percent === undefined) return this.uis.irrelevant;
    return percent === 0 ? '0 %' : `${percent}%`;
  }

  ionViewWillEnter(): void {
    this.isShown = true;
    this.open();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.latestReading.cancel();
  }
}
