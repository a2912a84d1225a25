import { Component, OnDestroy, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { textsOf } from '@core/i18n/language';
import { nameAt } from '@core/outputs/names';
import {
  ALL_RELAYS_OFF,
  Relay,
  RelayStates,
  readSwitchStates,
  withRelay,
} from '@core/outputs/relays';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { NameConfigService } from '@core/services/name-config';
import {
  DeviceQuery,
  deviceQueryParams,
  readDeviceQuery,
  selectedDevice,
} from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CommandButtonComponent } from '../widgets/command-button.component';
import { OutputSwitchComponent } from '../widgets/output-switch.component';
import {
  Reading,
  ReadingNoticeComponent,
  mayStartOrStop,
} from '../widgets/reading-notice.component';
import { EveningRepeat } from './evening-repeat';
import { HouseStatusQueryService, ZoneStatusRecord } from './house-status-query.service';
import { ManualCommandService, ManualControl } from './manual-command.service';
import { manualCommand } from './manual-command.texts';
import { RELAY_ROWS, isWateringRelay, withoutWatering } from './relay-rows';
import { zoneReadings } from './zone-readings';

/** Runs the 32 relays of one zone by hand. */
@Component({
  selector: 'app-manual-command',
  imports: [
    IonContent,
    PageHeaderComponent,
    CommandButtonComponent,
    OutputSwitchComponent,
    ReadingNoticeComponent,
  ],
  providers: [
    TransportService,
    HouseStatusQueryService,
    ManualCommandService,
    ConfigFileQueryService,
    NameConfigService,
  ],
  templateUrl: './manual-command.page.html',
  styleUrls: ['../../core/ui/cards.scss', './manual-command.page.scss'],
})
export class ManualCommandPage implements OnDestroy {
  private readonly nav = inject(NavController);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly names = inject(NameConfigService);
  private readonly status = inject(HouseStatusQueryService);
  private readonly command = inject(ManualCommandService);

  protected readonly uis = textsOf(manualCommand);
  protected readonly rows = RELAY_ROWS;

  private zone = readDeviceQuery(inject(ActivatedRoute).snapshot.queryParamMap);
  private isShown = false;
  private readonly latestReading = new Latest();
  private readonly repeat = new EveningRepeat();

  protected readonly reading = signal<Reading>('under way');
  protected readonly record = signal<ZoneStatusRecord | undefined>(undefined);
  protected readonly running = signal(false);
  /** As the controller has them; while manual control is stopped, as they shall be when it starts. */
  private readonly relays = signal<RelayStates>(ALL_RELAYS_OFF);
  /** What the command under way switches. */
  protected readonly underWay = signal<Relay | 'zone' | undefined>(undefined);

  protected readonly readings = computed(() => zoneReadings(this.record(), this.uis));
  protected readonly mayStartOrStop = computed(() =>
    mayStartOrStop(this.reading(), this.running()),
  );
  protected readonly shown = computed(() =>
    withoutWatering(this.relays(), this.session.getSwichName()),
  );

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.zone = readDeviceQuery(query);
        this.record.set(undefined);
        this.running.set(false);
        this.relays.set(ALL_RELAYS_OFF);
        this.underWay.set(undefined);
        if (this.isShown) void this.open();
      });
  }

  protected nameOf(relay: Relay): string {
    return nameAt(this.session.getSwichName(), relay.nameIndex);
  }

  protected isOn({ bank, bit }: Relay): boolean {
    return this.shown()[bank][bit] ?? false;
  }

  protected isLocked(relay: Relay): boolean {
    return this.reading() !== 'done' || isWateringRelay(relay, this.session.getSwichName());
  }

  protected async button1_clickHandler(): Promise<void> {
    if (this.refusesVisitor()) return;
    await this.sendCommand(this.running() ? 'stop' : 'run', this.shown(), 'zone');
  }

  /** Acts at once under manual control; before it, the switch only says how the relay shall start. */
  protected async switchHandler(relay: Relay): Promise<void> {
    if (this.underWay() || (this.running() && this.refusesVisitor())) return;
    const relays = withRelay(this.relays(), relay, !this.isOn(relay));
    if (this.running()) await this.sendCommand('run', relays, relay);
    else this.relays.set(relays);
  }

  protected onBack(): void {
    void this.nav.navigateBack('/house-detail', { queryParams: deviceQueryParams(this.zone) });
  }

  protected async open(): Promise<void> {
    this.repeat.stop();
    this.session.setDevseSsion(this.zone);
    selectedDevice.write(this.zone);
    this.names.AndLoadNameConfig().catch(() => undefined);
    const isRead = await this.read();
    if (isRead && this.running() && !this.session.isVisitor(this.zone.series)) {
      await this.sendCommand('run', this.relays(), 'zone');
    }
  }

  /** False when it failed or another reading has taken its place. */
  private async read(): Promise<boolean> {
    const isCurrent = this.latestReading.next();
    this.reading.set('under way');
    try {
      const { array } = await this.status.query(this.zone);
      if (!isCurrent()) return false;
      const record = array.find(({ serial }) => serial === this.zone.serial);
      if (!record) throw this.uis.noZone;
      this.take(record);
      this.reading.set('done');
      return true;
    } catch (failure) {
      if (isCurrent()) this.reading.set({ failure: failureText(failure) });
      return false;
    }
  }

  private take(record: ZoneStatusRecord): void {
    this.record.set(record);
    this.relays.update(({ switcher, water }) => ({
      switcher: readSwitchStates(record.switcher_status, switcher),
      water: readSwitchStates(record.water_status, water),
    }));
    this.running.set(record.control_type === '1');
    if (!this.running()) this.repeat.stop();
  }

  private async sendCommand(
    control: ManualControl,
    relays: RelayStates,
    what: Relay | 'zone',
  ): Promise<void> {
    if (this.underWay()) return;
    this.underWay.set(what);
    const zone = this.zone;
    const isCurrent = () => zone === this.zone;
    try {
      await this.repeat.giveWay();
      await this.command.execute(zone, control, relays, this.areNetsSetUp());
      if (!isCurrent()) return;
      this.relays.set(relays);
      this.running.set(control === 'run');
    } catch (failure) {
      this.showFailure(failure);
      // Nobody knows how far the command came: only the controller can tell.
      if (isCurrent() && this.isShown) await this.read();
    } finally {
      if (isCurrent()) this.underWay.set(undefined);
    }
    if (isCurrent() && this.isShown && control === 'run' && this.running()) this.keepTelling(zone);
  }

  /** Also after a command that failed: in the evening a zone under manual control needs the repeat. */
  private keepTelling(zone: DeviceQuery): void {
    const relays = this.relays();
    this.repeat.start(() =>
      this.command.execute(zone, 'run', relays, this.areNetsSetUp()).catch(this.showFailure),
    );
  }

  private areNetsSetUp(): boolean {
    return this.record()?.onebyte0 === '1';
  }

  private readonly showFailure = (failure: unknown): void => {
    void this.message.toast(this.uis.failed + failureText(failure));
  };

  private refusesVisitor(): boolean {
    const isVisitor = this.session.isVisitor(this.zone.series);
    if (isVisitor) void this.message.mention(this.uis.info2, '');
    return isVisitor;
  }

  ionViewWillEnter(): void {
    this.isShown = true;
    void this.open();
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.repeat.stop();
    this.latestReading.cancel();
  }

  ngOnDestroy(): void {
    this.ionViewWillLeave();
  }
}
