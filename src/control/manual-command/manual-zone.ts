import { Injectable, computed, inject } from '@angular/core';
import { commandOrderOf } from '@core/command-order';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { CutReply, Refusal, changeFailureText, failureText, notSent } from '@core/failure';
import { textsOf } from '@core/i18n/language';
import { nameAt } from '@core/outputs/names';
import { ALL_RELAYS_OFF, Relay, RelayStates } from '@core/outputs/relays';
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ZONE_CONTROL, ZoneControl } from '../zone-control';
import { HouseStatusQueryService, ZoneStatusRecord } from './house-status-query.service';
import { ManualCommandService } from './manual-command.service';
import { manualCommand } from './manual-command.texts';
import { handOperatedOnly } from './relay-rows';
import { Tap, tapsOf, withTaps } from './relay-taps';
import { isManual, relaysOf, underManualControl } from './zone-relays';

const EVERY_MS = 5000;
const EVENING_HOUR = 18;
const START = 'manual start';

/** The zone on screen and its relays: followed while the page is open, and commanded. */
@Injectable()
export class ManualZone {
  private readonly page = inject(DevicePage);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly status = inject(HouseStatusQueryService);
  private readonly command = inject(ManualCommandService);

  private readonly uis = textsOf(manualCommand);
  readonly control = new ZoneControl<ZoneStatusRecord>({
    page: this.page,
    everyMs: EVERY_MS,
    ask: (zone) => this.ask(zone),
    isRunning: isManual,
    turned: (isRunning) => {
      const { ended, started, startedElsewhere } = this.uis;
      const isStarted = this.chosen().length > 0 ? startedElsewhere : started;
      void this.message.toast(isRunning ? isStarted : ended);
    },
    take: (record) => this.hear(record),
    fail: (failure) => {
      if (this.control.isRunning() && this.repeats !== 'never') this.tellTrouble(failure);
    },
  });

  private readonly known = this.page.perDevice<ZoneStatusRecord | undefined>(() => undefined);
  readonly record = this.known.asReadonly();

  private readonly order = computed(() => commandOrderOf(this.page.device(), ZONE_CONTROL));
  readonly isBusy = computed(() => this.order().isUnderWay(START) || this.control.isStopping());
  /** Otherwise a tap only says how its relay shall start. */
  readonly actsAtOnce = computed(
    () => this.control.offersStop() && !this.order().isUnderWay('stop'),
  );

  readonly names = computed(() => this.page.toldNames().relays);
  /** Nothing is switched whose name nobody knows. */
  readonly hasNames = computed(() => this.names().some((name) => name !== ''));
  /** As the zone has them. */
  private readonly relays = this.page.perDevice<RelayStates>(() => ALL_RELAYS_OFF);
  /** For the next start. */
  private readonly chosen = this.page.perDevice<readonly Tap[]>(() => []);
  readonly shown = computed(() => {
    const relays = withTaps(this.relays(), this.chosen());
    return this.hasNames() ? handOperatedOnly(relays, this.names()) : relays;
  });

  /**
   * Manual control lasts while the controller is told so: it gets back what it has just answered, once when the
   * page opens, and again and again in the evening.
   */
  private repeats: 'never' | 'once' | 'always' = 'never';
  /** Why repeating failed: it is told once, and not every five seconds. */
  private trouble = '';

  follow(): void {
    this.repeats = isEvening() ? 'always' : 'once';
    this.control.open();
  }

  isUnderWay(relay: Relay): boolean {
    return this.order().isUnderWay(relay.id);
  }

  async tap(relay: Relay, on: boolean): Promise<void> {
    const tap = { relay, on };
    if (this.actsAtOnce()) await this.run(relay.id, [tap]);
    else this.chosen.update((taps) => [...taps, tap]);
  }

  async start(): Promise<void> {
    this.control.begin(true);
    tapsOf(this.order()).clear();
    await this.run(START, this.chosen());
  }

  async stop(): Promise<void> {
    const isCurrent = this.page.moment();
    const [relays, record] = [this.shown(), this.record()];
    this.control.begin();
    tapsOf(this.order()).clear();
    const stop = async (zone: Device) => {
      await this.command.execute(zone, 'stop', relays, hasNets(record));
      if (isCurrent()) this.control.accept(false);
    };
    await this.page.stop(ZONE_CONTROL, stop, this.fail);
    // The relays are now as the programme wants them.
    if (isCurrent()) this.control.refresh();
  }

  /** What was tapped goes onto what the zone has when its turn comes: others switch relays, too. */
  private async run(name: string, taps: readonly Tap[]): Promise<void> {
    const isCurrent = this.page.moment();
    const [before, names] = [this.relays(), this.names()];
    const all = tapsOf(this.order());
    const tell = async (zone: Device, record: ZoneStatusRecord, tapped: readonly Tap[]) => {
      let relays = withTaps(relaysOf(record, before), tapped);
      if (!isManual(record)) {
        if (name !== START) throw this.uis.ended;
        relays = handOperatedOnly(relays, names);
      }
      await this.command.execute(zone, 'run', relays, hasNets(record));
      return underManualControl(record, relays);
    };

    all.add(taps);
    this.repeats = isEvening() ? 'always' : 'never';
    this.control.begin();
    await this.page.command(
      ZONE_CONTROL,
      {
        name,
        lookUp: async (zone) => {
          // An earlier command may have taken it along.
          if (name !== START && !all.awaits(taps)) return undefined;
          return this.ask(zone).catch((failure) => {
            all.drop(taps);
            const relays = taps.map(({ relay }) => nameAt(names, relay.nameIndex));
            return notSent(failure, relays.length > 0 ? `${relays.join('、')}: ` : '');
          });
        },
        send: async (zone, record) => {
          if (!record) return;
          const now = await all
            .send((tapped) => tell(zone, record, tapped))
            .catch((failure) => {
              // What was tapped behind a start that is refused goes with it.
              if (name === START && failure instanceof Refusal) all.clear();
              throw failure;
            });
          if (!isCurrent()) return;
          this.control.accept(true);
          this.take(now);
        },
        again: async (zone, isDue) => {
          const record = await this.ask(zone);
          // A colleague may have ended it: only a start holds also against that of a temporary control.
          const isMeant = name === START || isManual(record);
          if (isDue() && isMeant) await tell(zone, record, all.accepted);
        },
      },
      this.fail,
    );
    if (isCurrent()) this.control.follow();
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
    this.known.set(record);
    this.relays.update((before) => relaysOf(record, before));
    if (this.actsAtOnce()) this.chosen.set([]);
  }

  private hear(record: ZoneStatusRecord): void {
    this.take(record);
    if (!isManual(record)) this.repeats = 'never';
    if (this.repeats !== 'never') void this.tellAgain(record);
    if (this.repeats === 'once') this.repeats = 'never';
  }

  private async tellAgain(record: ZoneStatusRecord): Promise<void> {
    const zone = this.page.device();
    if (this.session.isVisitor(zone)) return;
    const isCurrent = this.page.moment();
    const relays = this.relays();
    const order = this.order();
    try {
      await order.repeat(() => {
        tapsOf(order).clear();
        return this.command.execute(zone, 'run', relays, hasNets(record));
      });
      this.trouble = '';
    } catch (failure) {
      if (isCurrent()) this.tellTrouble(failure);
    }
  }

  private tellTrouble(failure: unknown): void {
    const why = failureText(failure);
    if (why !== this.trouble) void this.message.toast(this.uis.notRepeated + why);
    this.trouble = why;
  }

  /** Nobody knows how far the command came. */
  private readonly fail = (_: string, failure: unknown): void => {
    this.control.fail();
    void this.message.toast(changeFailureText(failure, this.uis.failed));
  };
}

const hasNets = (record?: ZoneStatusRecord) => record?.onebyte0 === '1';

const isEvening = () => new Date().getHours() >= EVENING_HOUR;
