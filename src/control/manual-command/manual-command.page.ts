import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { nameAt } from '@core/outputs/names';
import {
  ALL_RELAYS_OFF,
  Relay,
  RelayStates,
  readSwitchStates,
  withRelay,
} from '@core/outputs/relays';
import { Reading } from '@core/reading';
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { EveningRepeat } from './evening-repeat';
import { HouseStatusQueryService, ZoneStatusRecord } from './house-status-query.service';
import { ManualCommandService, ManualControl } from './manual-command.service';
import { manualCommand } from './manual-command.texts';
import { RELAY_ROWS, isHandOperated, handOperatedOnly } from './relay-rows';
import { zoneReadings } from './zone-readings';

/** Runs the 32 relays of one zone by hand. */
@Component({
  selector: 'app-manual-command',
  imports: [
    IonContent,
    IonFooter,
    PageHeaderComponent,
    CommandButtonComponent,
    OutputSwitchComponent,
    NamingNoticeComponent,
    ReadingNoticeComponent,
  ],
  providers: [DEVICE_PAGE, HouseStatusQueryService, ManualCommandService],
  templateUrl: './manual-command.page.html',
  styleUrls: ['../../core/ui/cards.scss', './manual-command.page.scss'],
})
export class ManualCommandPage {
  protected readonly page = inject(DevicePage);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly status = inject(HouseStatusQueryService);
  private readonly command = inject(ManualCommandService);

  protected readonly uis = textsOf(manualCommand);
  protected readonly rows = RELAY_ROWS;

  private readonly repeat = new EveningRepeat();

  protected readonly reading = new Reading();
  protected readonly record = this.page.perDevice<ZoneStatusRecord | undefined>(() => undefined);
  protected readonly running = this.page.perDevice(() => false);
  /** As the controller has them; while manual control is stopped, as they shall be when it starts. */
  private readonly relays = this.page.perDevice<RelayStates>(() => ALL_RELAYS_OFF);
  /** What the command under way switches. */
  protected readonly underWay = this.page.perDevice<Relay | 'zone' | undefined>(() => undefined);

  protected readonly readings = computed(() => zoneReadings(this.record(), this.uis));
  protected readonly mayStartOrStop = computed(
    () => this.reading.allowsStartOrStop(this.running()) && (this.running() || this.hasNames()),
  );
  protected readonly shown = computed(() =>
    handOperatedOnly(this.relays(), this.page.relayNames()),
  );
  /** Nothing is switched whose name nobody knows. */
  protected readonly hasNames = computed(() => this.page.relayNames().some((name) => name !== ''));

  constructor() {
    this.page.whenOpened(() => void this.open());
    this.page.whenLeft(() => {
      this.repeat.stop();
      this.reading.cancel();
    });
  }

  protected nameOf(relay: Relay): string {
    return nameAt(this.page.relayNames(), relay.nameIndex);
  }

  protected isOn({ bank, bit }: Relay): boolean {
    return this.shown()[bank][bit] ?? false;
  }

  protected isLocked(relay: Relay): boolean {
    return this.reading.state() !== 'done' || !isHandOperated(relay, this.page.relayNames());
  }

  protected async button1_clickHandler(): Promise<void> {
    if (this.page.refusesVisitor(this.uis.info2)) return;
    await this.sendCommand(this.running() ? 'stop' : 'run', this.shown(), 'zone');
  }

  /** Acts at once under manual control; before it, the switch only says how the relay shall start. */
  protected async switchHandler(relay: Relay): Promise<void> {
    if (this.underWay() || (this.running() && this.page.refusesVisitor(this.uis.info2))) return;
    const relays = withRelay(this.shown(), relay, !this.isOn(relay));
    if (this.running()) await this.sendCommand('run', relays, relay);
    else this.relays.set(relays);
  }

  private async open(): Promise<void> {
    const isCurrent = this.page.moment();
    this.underWay.set(undefined);
    const [isRead] = await Promise.all([this.read(), this.page.loadNames()]);
    const mayTell = isRead && this.running() && this.hasNames();
    if (isCurrent() && mayTell && !this.session.isVisitor(this.page.device())) {
      await this.sendCommand('run', this.shown(), 'zone');
    }
  }

  private read(): Promise<boolean> {
    const zone = this.page.device();
    return this.reading.read(
      () => this.status.query(zone),
      ({ array }) => {
        const record = array.find(({ serial }) => serial === zone.serial);
        if (!record) throw this.uis.noZone;
        this.take(record);
      },
    );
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
    const zone = this.page.device();
    const isCurrent = this.page.moment();
    try {
      await this.repeat.giveWay();
      // Whoever has left the page no longer sees what the command would do.
      if (!isCurrent()) return;
      await this.command.execute(zone, control, relays, this.areNetsSetUp());
      if (!isCurrent()) return;
      this.relays.set(relays);
      this.running.set(control === 'run');
    } catch (failure) {
      this.showFailure(failure);
      // Nobody knows how far the command came: only the controller can tell.
      if (isCurrent()) await this.read();
    } finally {
      if (isCurrent()) this.underWay.set(undefined);
    }
    if (isCurrent() && this.running()) this.keepTelling(zone);
  }

  /** Also after a command that failed: in the evening a zone under manual control needs the repeat. */
  private keepTelling(zone: Device): void {
    const relays = this.shown();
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
}
