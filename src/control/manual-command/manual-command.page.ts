import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { CutReply, changeFailureText, failureText } from '@core/failure';
import { commandOrderOf } from '@core/command-order';
import { Device, polled } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { nameAt } from '@core/outputs/names';
import { ALL_RELAYS_OFF, Relay, RelayStates } from '@core/outputs/relays';
import { Reading } from '@core/reading';
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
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
import { RelayWishes, withWish, withWishes } from './relay-wishes';
import { zoneReadings } from './zone-readings';
import { isManual, relaysOf, underManualControl } from './zone-relays';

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

  protected readonly order = computed(() => commandOrderOf(this.page.device(), 'relays'));
  private readonly repeat = new EveningRepeat({
    ask: () => this.ask(polled(this.page.device())),
    take: (record) => {
      this.take(record);
      if (this.running()) this.tellAgain();
      else void this.message.toast(this.uis.ended);
    },
    fail: (failure) => this.tellTrouble(failure),
  });
  /** Why repeating failed: it is told once, and not every five seconds. */
  private trouble = '';

  protected readonly reading = new Reading();
  protected readonly record = this.page.perDevice<ZoneStatusRecord | undefined>(() => undefined);
  /** Who controls the zone. Nobody knows before a start is confirmed, nor when the zone can't be read. */
  private readonly control = this.page.perDevice<'automatic' | 'manual' | 'unknown'>(
    () => 'automatic',
  );
  protected readonly running = computed(() => this.control() === 'manual');
  protected readonly offersStop = computed(() => this.control() !== 'automatic');
  /** Otherwise a switch only says how its relay shall start. */
  protected readonly actsAtOnce = computed(
    () => this.offersStop() && !this.order().isUnderWay('stop'),
  );
  /** As the controller has them. */
  private readonly relays = this.page.perDevice<RelayStates>(() => ALL_RELAYS_OFF);
  /** For the next start. */
  private readonly chosen = this.page.perDevice<RelayWishes>(() => ({}));
  /** What was switched under manual control and is not sent yet. It is sent also when the page was left. */
  private readonly ordered = this.page.perDevice(() => signal<RelayWishes>({}));

  protected readonly readings = computed(() => zoneReadings(this.record(), this.uis));
  private readonly names = computed(() => this.page.toldNames().relays);
  /** Nothing is switched whose name nobody knows. */
  private readonly hasNames = computed(() => this.names().some((name) => name !== ''));
  protected readonly mayStartOrStop = computed(
    () => this.offersStop() || (this.reading.state() === 'done' && this.hasNames()),
  );
  private readonly shown = computed(() => {
    const relays = withWishes(this.relays(), this.chosen());
    return this.hasNames() ? handOperatedOnly(relays, this.names()) : relays;
  });

  constructor() {
    this.page.whenOpened(() => void this.open());
    this.page.whenChanged(() => {
      if (!this.order().isBusy()) void this.open();
    });
    this.page.whenLeft(() => {
      this.repeat.stop();
      this.reading.cancel();
    });
  }

  protected nameOf(relay: Relay): string {
    return nameAt(this.names(), relay.nameIndex);
  }

  protected isOn({ bank, bit }: Relay): boolean {
    return this.shown()[bank][bit] ?? false;
  }

  protected isLocked(relay: Relay): boolean {
    return this.reading.state() !== 'done' || !isHandOperated(relay, this.names());
  }

  protected async button1_clickHandler(): Promise<void> {
    if (this.page.refusesVisitor(this.uis.info2)) return;
    if (this.offersStop()) await this.stop();
    else await this.start();
  }

  protected async switchHandler(relay: Relay): Promise<void> {
    const on = !this.isOn(relay);
    if (!this.actsAtOnce()) this.chosen.update((wishes) => withWish(wishes, relay, on));
    else if (!this.page.refusesVisitor(this.uis.info2)) await this.switchNow(relay, on);
  }

  protected async open(): Promise<void> {
    void this.page.loadNames();
    if (!(await this.read())) return;
    this.tellAgain();
    this.keepTelling();
  }

  private read(): Promise<boolean> {
    return this.reading.read(
      () => this.ask(this.page.device()),
      (record) => this.take(record),
      () => this.control.set('unknown'),
    );
  }

  private async ask(zone: Device): Promise<ZoneStatusRecord> {
    const { array } = await this.status.query(zone);
    const record = array.find(({ serial }) => serial === zone.serial);
    if (!record) throw this.uis.noZone;
    // The last that this page relies on: who starts from less would switch off what runs.
    if (!record.onebyte0) throw new CutReply();
    return record;
  }

  private take(record: ZoneStatusRecord): void {
    this.record.set(record);
    this.relays.update((before) => relaysOf(record, before));
    this.control.set(isManual(record) ? 'manual' : 'automatic');
    if (this.actsAtOnce()) this.chosen.set({});
    if (!this.running()) this.repeat.stop();
  }

  /** What the screen shows. If a colleague has started meanwhile, what was chosen here is added to theirs. */
  private async start(): Promise<void> {
    const [shown, chosen] = [this.shown(), this.chosen()];
    this.control.set('unknown');
    await this.run(
      'start',
      (zone) => this.ask(zone),
      (record, present) => (isManual(record) ? withWishes(present, chosen) : shown),
    );
  }

  /** What was switched while an earlier command was under way goes in one message. */
  private async switchNow(relay: Relay, on: boolean): Promise<void> {
    const ordered = this.ordered();
    const takeOrdered = () => {
      const wishes = ordered();
      ordered.set({});
      return wishes;
    };
    ordered.update((wishes) => withWish(wishes, relay, on));
    const ask = async (zone: Device) => {
      if (Object.keys(ordered()).length === 0) return undefined;
      return this.ask(zone).catch((failure) => {
        takeOrdered();
        throw failure;
      });
    };
    await this.run(relay.id, ask, (record, present) => {
      const wishes = takeOrdered();
      if (!isManual(record)) throw this.uis.ended;
      return withWishes(present, wishes);
    });
  }

  /** Sends in its turn what `relaysFor` makes of what the zone has then: others switch relays, too. */
  private async run(
    name: string,
    ask: (zone: Device) => Promise<ZoneStatusRecord | undefined>,
    relaysFor: (record: ZoneStatusRecord, present: RelayStates) => RelayStates,
  ): Promise<void> {
    const isCurrent = this.page.moment();
    const before = this.relays();
    this.repeat.stop();
    const answer = await this.page.change(
      (zone) =>
        this.order().start(
          name,
          async (record?: ZoneStatusRecord) => {
            if (!record) return undefined;
            const relays = relaysFor(record, relaysOf(record, before));
            await this.command.execute(zone, 'run', relays, record.onebyte0 === '1');
            return underManualControl(record, relays);
          },
          () => ask(zone),
        ),
      this.fail,
    );
    const record = answer?.value?.value;
    if (record) this.take(record);
    if (isCurrent()) await this.settle();
  }

  private async stop(): Promise<void> {
    const isCurrent = this.page.moment();
    const [relays, netsSetUp] = [this.shown(), this.record()?.onebyte0 === '1'];
    this.repeat.stop();
    this.reading.cancel();
    this.ordered().set({});
    const answer = await this.page.send(
      (zone) => this.order().stop(() => this.command.execute(zone, 'stop', relays, netsSetUp)),
      this.fail,
    );
    if (answer?.value) this.control.set('automatic');
    if (isCurrent()) await this.settle();
  }

  /** What no command has told by now, only the controller can tell. */
  private async settle(): Promise<void> {
    if (this.order().isBusy()) return;
    const isKnown = this.control() !== 'unknown' && this.reading.state() === 'done';
    if (isKnown || (await this.read())) this.keepTelling();
  }

  private keepTelling(): void {
    if (this.running()) this.repeat.start();
  }

  /** Manual control lasts while the controller is told so: it gets back what it has just answered. */
  private tellAgain(): void {
    const zone = this.page.device();
    if (!this.running() || this.order().isBusy() || this.session.isVisitor(zone)) return;
    const [relays, netsSetUp] = [this.relays(), this.record()?.onebyte0 === '1'];
    const isCurrent = this.page.moment();
    this.order()
      .start('repeat', () => this.command.execute(zone, 'run', relays, netsSetUp))
      .then(
        () => (this.trouble = ''),
        (failure) => isCurrent() && this.tellTrouble(failure),
      );
  }

  private tellTrouble(failure: unknown): void {
    const why = failureText(failure);
    if (why !== this.trouble) void this.message.toast(this.uis.notRepeated + why);
    this.trouble = why;
  }

  /** Nobody knows how far the command came. */
  private readonly fail = (_: string, failure: unknown): void => {
    this.control.set('unknown');
    void this.message.toast(changeFailureText(failure, this.uis.failed));
  };
}
