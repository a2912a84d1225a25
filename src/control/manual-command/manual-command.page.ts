import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { CutReply } from '@core/codec/packed-message';
import { commandOrderOf } from '@core/command-order';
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
import { Latest } from '@core/polling';
import { Reading } from '@core/reading';
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter, changeFailureText } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { NamingNoticeComponent } from '@core/ui/naming-notice.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { EveningRepeat } from './evening-repeat';
import { HouseStatusQueryService, ZoneStatusRecord } from './house-status-query.service';
import { ManualCommandService } from './manual-command.service';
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
  private readonly commands = new Latest();

  protected readonly reading = new Reading();
  protected readonly record = this.page.perDevice<ZoneStatusRecord | undefined>(() => undefined);
  /** Who controls the zone. Nobody knows before a start is confirmed, nor when the zone can't be read. */
  private readonly control = this.page.perDevice<'automatic' | 'manual' | 'unknown'>(
    () => 'automatic',
  );
  protected readonly running = computed(() => this.control() === 'manual');
  protected readonly offersStop = computed(() => this.control() !== 'automatic');
  /** As the controller has them; while manual control is stopped, as they shall be when it starts. */
  private readonly relays = this.page.perDevice<RelayStates>(() => ALL_RELAYS_OFF);
  /** What the command under way switches. */
  protected readonly underWay = this.page.perDevice<Relay | 'start' | 'stop' | undefined>(
    () => undefined,
  );

  protected readonly readings = computed(() => zoneReadings(this.record(), this.uis));
  protected readonly mayStartOrStop = computed(
    () => this.offersStop() || (this.reading.state() === 'done' && this.hasNames()),
  );
  protected readonly shown = computed(() =>
    handOperatedOnly(this.relays(), this.page.relayNames()),
  );
  /** Nothing is switched whose name nobody knows. */
  protected readonly hasNames = computed(() => this.page.relayNames().some((name) => name !== ''));

  constructor() {
    this.page.whenOpened(() => void this.open());
    this.page.whenChanged(() => {
      if (!this.underWay()) void this.open();
    });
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
    if (this.offersStop()) await this.stop();
    else await this.run(this.shown(), 'start');
  }

  /** Acts at once under manual control; before it, the switch only says how the relay shall start. */
  protected async switchHandler(relay: Relay): Promise<void> {
    if (this.underWay() || (this.running() && this.page.refusesVisitor(this.uis.info2))) return;
    // Those that are not operated by hand stay as they are until a start or stop.
    const relays = withRelay(this.relays(), relay, !this.isOn(relay));
    if (this.running()) await this.run(relays, relay);
    else this.relays.set(relays);
  }

  private async open(): Promise<void> {
    const isCurrent = this.page.moment();
    this.underWay.set(undefined);
    const [isRead] = await Promise.all([this.read(), this.page.loadNames()]);
    // While a stop of an earlier visit is under way, this would undo it.
    const mayTell = isRead && this.running() && this.hasNames() && !this.page.isChanging();
    if (isCurrent() && mayTell && !this.session.isVisitor(this.page.device())) {
      await this.run(this.relays());
    }
  }

  private read(): Promise<boolean> {
    const zone = this.page.device();
    return this.reading.read(
      () => this.status.query(zone),
      ({ array }) => {
        const record = array.find(({ serial }) => serial === zone.serial);
        if (!record) throw this.uis.noZone;
        // The last that this page relies on: who starts from less would switch off what runs.
        if (!record.onebyte0) throw new CutReply();
        this.take(record);
      },
      () => this.control.set('unknown'),
    );
  }

  private take(record: ZoneStatusRecord): void {
    this.record.set(record);
    this.relays.update(({ switcher, water }) => ({
      switcher: readSwitchStates(record.switcher_status, switcher),
      water: readSwitchStates(record.water_status, water),
    }));
    this.control.set(record.control_type === '1' ? 'manual' : 'automatic');
    if (!this.running()) this.repeat.stop();
  }

  /** Whoever has left the page no longer sees what a command would do: it is not sent late. */
  private async run(relays: RelayStates, what: Relay | 'start' = 'start'): Promise<void> {
    if (this.underWay()) return;
    const isWanted = this.begin(what);
    if (!this.running()) this.control.set('unknown');
    const zone = this.page.device();
    const run = () => this.command.execute(zone, 'run', relays, this.areNetsSetUp());
    try {
      await commandOrderOf(zone, 'relays').start('run', run);
      if (!isWanted()) return;
      this.relays.set(relays);
      this.control.set('manual');
    } catch (failure) {
      if (this.underWay() !== 'stop') this.showFailure(failure);
      // Nobody knows how far the command came: only the controller can tell.
      if (isWanted()) await this.read();
    }
    if (!isWanted()) return;
    this.underWay.set(undefined);
    if (this.running()) this.keepTelling(zone);
  }

  private async stop(): Promise<void> {
    if (this.underWay() === 'stop') return;
    const isCurrent = this.begin('stop');
    const zone = this.page.device();
    const relays = this.shown();
    this.reading.cancel();
    try {
      await commandOrderOf(zone, 'relays').stop(() =>
        this.command.execute(zone, 'stop', relays, this.areNetsSetUp()),
      );
      if (isCurrent()) this.control.set('automatic');
    } catch (failure) {
      this.showFailure(failure);
      if (isCurrent()) this.control.set('unknown');
    }
    if (!isCurrent()) return;
    if (this.offersStop() || this.reading.state() !== 'done') await this.read();
    if (isCurrent()) this.underWay.set(undefined);
  }

  /** Gives what tells whether the command still counts: a later one, or leaving the page, ends it. */
  private begin(what: Relay | 'start' | 'stop'): () => boolean {
    this.repeat.stop();
    this.underWay.set(what);
    const [isNewest, isVisit] = [this.commands.next(), this.page.moment()];
    return () => isNewest() && isVisit();
  }

  /** Also after a command that failed: in the evening a zone under manual control needs the repeat. */
  private keepTelling(zone: Device): void {
    const relays = this.relays();
    const run = () => this.command.execute(zone, 'run', relays, this.areNetsSetUp());
    this.repeat.start(() =>
      commandOrderOf(zone, 'relays').start('run', run).catch(this.showFailure),
    );
  }

  private areNetsSetUp(): boolean {
    return this.record()?.onebyte0 === '1';
  }

  private readonly showFailure = (failure: unknown): void => {
    void this.message.toast(changeFailureText(failure, this.uis.failed));
  };
}
