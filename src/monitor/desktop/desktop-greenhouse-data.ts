/*
 * Holds the state of one chosen greenhouse zone and keeps it fresh. Current values come from the
 * site list's own polling, while the drawing, the sensor table and the day's history each have a
 * poll here, and the sensor descriptions are read once per choice. `choose` must come first: it
 * clears what the previous zone left, then starts the polls. `start` and `stop` follow the page's
 * visibility and leave the values in place.
 */
import {
  DestroyRef,
  Injectable,
  WritableSignal,
  computed,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { replyBody } from '@core/codec/packed-message';
import { dateText } from '@core/dates';
import { Device } from '@core/device';
import { Refusal } from '@core/failure';
import { Asker, Latest, Polling } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { NameConfigService, readNameReply } from '@core/services/name-config';
import {
  DailyHistoryQueryService,
  HistoryRecord,
  MemDetailQueryService,
  SerialDetailQueryService,
} from '@core/services/zone-queries';
import { siteOf } from '@core/session/site-list';
import { DashboardSites, POLL_MS } from './dashboard-sites';
import { readDay } from './history';
import { DEFAULT_DEVICE_NAMES, DEFAULT_VISUAL, HouseViewData, houseViewData } from './house-data';
import { DEFAULT_SENSORS, SensorDescriptor, readSensorFile, sensorRows } from './sensor-list';
import { DesktopZoneEntry } from './sites';

/** The dashboard asks controllers as their built-in user. */
const USER = 'admin';

/**
 * Ten minutes: one reading of a day may take many page requests, unlike the other polls.
 */
const HISTORY_MS = 600_000;

/**
 * The day is kept with its records because the picked date may change before the next reading
 * arrives.
 */
interface DayHistory {
  /** `yyyyMMdd` */
  day: string;
  records: readonly HistoryRecord[];
}

const NO_HISTORY: DayHistory = { day: '', records: [] };

/** The greenhouse zone that the user chose, followed live. */
@Injectable()
export class DesktopGreenhouseData {
  private readonly board = inject(DashboardSites);
  private readonly serial_detail = inject(SerialDetailQueryService);
  private readonly nameconfig = inject(NameConfigService);
  private readonly qmd = inject(MemDetailQueryService);
  private readonly qp = inject(ConfigFileQueryService);
  private readonly qdaily = inject(DailyHistoryQueryService);

  readonly chosen = signal<Device | undefined>(undefined);
  /**
   * Looked up anew on each change of the site list, so it follows the polled answers; undefined
   * when the chosen series is no longer listed.
   */
  readonly site = computed(() => siteOf(this.board.sites(), this.chosen()?.series ?? ''));

  /** The zone's values; they stay while the controller leaves the zone out. */
  readonly zone = linkedSignal<
    { chosen: unknown; entry: DesktopZoneEntry | undefined },
    DesktopZoneEntry | undefined
  >({
    source: () => {
      const chosen = this.chosen();
      return { chosen, entry: this.site()?.item.find((zone) => zone.serial === chosen?.serial) };
    },
    // The last values are kept only while `chosen` is the very same object. A new choice without
    // an entry gives undefined, so one zone never shows another's values.
    computation: ({ chosen, entry }, previous) =>
      entry ?? (previous?.source.chosen === chosen ? previous?.value : undefined),
  });

  /**
   * `isDrawn` compares with this constant by identity, so a reset must set `DEFAULT_VISUAL` itself
   * and not a copy.
   */
  readonly viser_data = signal<HouseViewData>(DEFAULT_VISUAL);
  /** Until then the drawing shows no state of this zone. */
  readonly isDrawn = computed(() => this.viser_data() !== DEFAULT_VISUAL);

  private readonly sensor_array = signal<readonly SensorDescriptor[]>([]);
  private readonly mem_date = signal('');
  readonly sensor_show = computed(() => sensorRows(this.sensor_array(), this.mem_date()));

  private readonly today = signal(dateText(new Date()));
  /** Days as `yyyy-MM-dd`. */
  readonly start_date = this.todayUnlessPicked();
  /**
   * History covers only one day, the start day. This date steps in when that one is empty, and
   * when this one is empty nothing is read.
   */
  readonly end_date = this.todayUnlessPicked();
  readonly history = signal<DayHistory>(NO_HISTORY);

  private readonly sensorFile = new Latest();
  private readonly polls = {
    drawing: new Polling({
      everyMs: POLL_MS,
      ask: (asker) => this.askDrawing(asker),
      take: (data) => this.viser_data.set(data),
    }),
    sensors: new Polling({
      everyMs: POLL_MS,
      // `asked` is read at every poll, so the request goes to the zone chosen at that time.
      ask: async (asker) => replyBody(await this.qmd.inquiry(asker(this.asked))),
      take: (table) => this.mem_date.set(table),
    }),
    history: new Polling({
      everyMs: HISTORY_MS,
      ask: (asker) => this.askHistory(asker),
      // Undefined means that no reading took place, and the earlier history stays.
      take: (history) => history && this.history.set(history),
    }),
  };

  /** The zone has not told it for long: a refusal tells nothing. */
  readonly isDrawingOld = this.polls.drawing.isOld;
  readonly isHistoryOld = this.polls.history.isOld;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.sensorFile.cancel();
      this.stop();
    });
  }

  /** The page comes on screen, or another zone. */
  start(): void {
    // Without a choice `asked` would hold nothing but the user code.
    if (this.chosen()) Object.values(this.polls).forEach((polling) => polling.start());
  }

  /** The page goes off screen. */
  stop(): void {
    Object.values(this.polls).forEach((polling) => polling.stop());
  }

  choose(zone: Device): void {
    this.chosen.set(zone);
    // What the last zone left would pass for this one's.
    this.viser_data.set(DEFAULT_VISUAL);
    this.mem_date.set('');
    this.history.set(NO_HISTORY);
    Object.values(this.polls).forEach((polling) => polling.forget());
    // Gets the zone's values now; otherwise they could wait for the site's next turn, up to 15
    // seconds.
    this.board.refresh(zone.series);
    void this.loadSensorFile();
    this.start();
  }

  /** Reads the start day's history again. */
  queryHouseRealMap(): void {
    if (this.chosen()) this.polls.history.start();
  }

  /** Nothing is asked before a zone is chosen. */
  private get asked(): Device {
    // The copy replaces the user code alone and leaves the chosen device as it is.
    return { ...this.chosen()!, usercode: USER };
  }

  private async askDrawing(asker: Asker): Promise<HouseViewData> {
    const device = asker(this.asked);
    const body = replyBody(await this.serial_detail.inquiry(device));
    // Any other code rejects the poll, so the last good drawing stays and can grow old.
    if (!body.startsWith('00')) throw new Refusal(body.slice(0, 2), body);
    // Names are a nicety: if their request fails or can't be read, the drawing goes on with
    // default names. A failure of the detail request above ends the poll.
    const names = await this.nameconfig.inquiry(device).then(
      (reply) => readNameReply(reply.slice(1))?.devices,
      () => undefined,
    );
    return houseViewData(body, names ?? DEFAULT_DEVICE_NAMES);
  }

  /** A wall that runs for days moves on with them, until someone picks another day. */
  private todayUnlessPicked(): WritableSignal<string> {
    return linkedSignal<string, string>({
      source: this.today,
      // A value equal to the day it came from counts as not picked. Untouched, `2024-10-06`
      // becomes `2024-10-07` after midnight; a picked `2024-10-01` stays. Picking today itself is
      // the same as not picking.
      computation: (today, previous) =>
        previous && previous.value !== previous.source ? previous.value : today,
    });
  }

  /** Undefined for a range without an end. */
  private async askHistory(asker: Asker): Promise<DayHistory | undefined> {
    const device = asker(this.asked);
    // Must come before the dates are read, since they derive from it: the first poll after
    // midnight then already asks for the new day.
    this.today.set(dateText(new Date()));
    if (!this.end_date()) return undefined;
    const day = (this.start_date() || this.end_date()).replaceAll('-', '');
    const records = await readDay((first) => this.qdaily.query(device, day, first));
    return { day, records };
  }

  private async loadSensorFile(): Promise<void> {
    // With two quick choices the first file may arrive last; it is then dropped instead of
    // describing the wrong zone.
    const isCurrent = this.sensorFile.next();
    const sensors = await this.qp
      .queryXml(this.asked, 'config/h5ui.xml')
      .then(readSensorFile, () => undefined);
    // A failed request and an unreadable file both end in the default sensors.
    if (isCurrent()) this.sensor_array.set(sensors ?? DEFAULT_SENSORS);
  }
}
