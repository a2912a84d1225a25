/*
 * Reads the day files between two dates and derives the lines of one chart from them. An inquiry
 * ends the reading before it, fetches the days and puts the joined history into a signal; rows,
 * bound lines and the report are computed from that signal and from the ticked series. Names of
 * curtains and relays arrive separately and only add series. Leaving the page ends the reading the
 * same way a new inquiry does.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { SeriesBoxesComponent } from '@core/charts/series-boxes.component';
import { dateText } from '@core/dates';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { joinDays, queryDay, timeOf } from '../daily-history';
import { isDesktopLayout } from '../layout';
import { daysOf } from '../ranges';
import { readDays } from '../read-days';
import { ReportFrameComponent } from '../report-frame.component';
import { ReportRangeComponent } from '../report-range.component';
import {
  DailySeries,
  MAIN_SENSORS,
  OTHER_SENSORS,
  PHONE_SENSORS,
  SENSORS,
  outputSeries,
} from './daily-series';

/**
 * Requests sent under this name are the ones stop() cancels, so a query without it would run on
 * after the page is left.
 */
const GROUP = 'daily-report';

/** What a zone's sensors, curtains and relays did over one day or several. */
@Component({
  selector: 'app-daily-report',
  imports: [
    IonButton,
    NgTemplateOutlet,
    ReportFrameComponent,
    ReportRangeComponent,
    SeriesBoxesComponent,
  ],
  providers: [DEVICE_PAGE],
  templateUrl: './daily-report.page.html',
  styleUrl: './daily-report.page.scss',
})
export class DailyReportPage {
  private readonly page = inject(DevicePage);
  private readonly files = inject(ConfigFileQueryService);
  private readonly transport = inject(TransportService);
  private readonly message = inject(AlertToastPresenter);

  /**
   * Read once while the page is built: whoever opens it must call setDesktopLayout before
   * navigating. It also has to stand above `sensors`, which uses it in its initializer.
   */
  protected readonly isDesktop = isDesktopLayout();
  protected readonly isShowAllSensor = signal(false);
  /**
   * Only the end date is checked before reading, so this one may reach daysOf empty.
   */
  protected readonly start_date = signal('');
  protected readonly end_date = signal(dateText(new Date()));
  protected readonly daymsg = signal('');

  protected readonly sensors = this.isDesktop ? MAIN_SENSORS : PHONE_SENSORS;
  protected readonly otherSensors = OTHER_SENSORS;
  /**
   * Either list stays empty until its names are there, and new names give new series objects.
   */
  private readonly outputs = computed(() =>
    outputSeries(this.page.deviceNames(), this.page.relayNames()),
  );
  protected readonly nets = computed(() => this.outputs().curtains);
  protected readonly switches = computed(() => this.outputs().relays);
  /**
   * Holds the series objects themselves: the report finds a ticked line by identity, not by name.
   */
  protected readonly ticked = signal<ReadonlySet<DailySeries>>(new Set([SENSORS.temperature]));

  /**
   * Joining no days still gives one empty column for each reader, so the computed values below
   * need no case for "nothing read yet".
   */
  private readonly raw_data = this.page.perDevice(() => joinDays([]));
  /**
   * Rows are record numbers, not records: three moments give 0, 1, 2, and each series looks its
   * value up by that number.
   */
  private readonly records = computed(() => Uint32Array.from(this.raw_data().moments.keys()));
  /**
   * A boolean of its own, so that ticking another series does not make `rows` filter the records
   * again.
   */
  private readonly isTemperatureChecked = computed(() => this.ticked().has(SENSORS.temperature));
  /** A record whose temperature cannot be read is left out while the temperature is drawn. */
  private readonly rows = computed(() => {
    const history = this.raw_data();
    const all = this.records();
    if (!this.isTemperatureChecked()) return all;
    const readable = all.filter((record) => !isNaN(SENSORS.temperature.valueOf(history, record)));
    // Handing back the same array when nothing was dropped keeps the reference of the rows
    // unchanged.
    return readable.length === all.length ? all : readable;
  });
  /** All series, each bound to the history that was read last */
  private readonly lines = computed(() => {
    const history = this.raw_data();
    // The originals stay the keys because `ticked` holds them; the bound copies are what the chart
    // gets. Ticking does not touch this map, so a line keeps its object until the history or the
    // names change.
    const all = [...Object.values<DailySeries>(SENSORS), ...this.nets(), ...this.switches()];
    return new Map(
      all.map((series) => [
        series,
        { ...series, valueOf: (record: number) => series.valueOf(history, record) },
      ]),
    );
  });
  protected readonly report = computed(() => ({
    rows: this.rows(),
    labelOf: (record: number) => {
      const { day, time } = timeOf(this.raw_data(), record);
      // Day and time go on two lines, the time without its seconds: 14:30:00 becomes 14:30.
      return `${day}\n${time.slice(0, 'HH:mm'.length)}`;
    },
    series: [...this.lines()]
      .filter(([series]) => this.ticked().has(series))
      .map(([, line]) => line),
    turned: !this.isDesktop,
    slider: true,
    markable: true,
  }));

  private readonly queries = new Latest();

  constructor() {
    this.page.whenLeft(() => this.stop());
  }

  protected async inquiry(): Promise<void> {
    // Comes before the check of the date, so pressing the button without an end date still ends a
    // running inquiry.
    this.stop();
    if (!this.end_date()) {
      void this.message.toast('请选择结束日期');
      return;
    }
    // In a frame no earlier page has asked for the names.
    if (this.nets().length === 0 || this.switches().length === 0) void this.page.loadNames();
    const isCurrent = this.queries.next();
    const days = daysOf(this.start_date(), this.end_date());
    // Of five days the text runs from 0/5 to 5/5.
    const progressed = (day: string | undefined, done: number) =>
      this.daymsg.set(`获取${day}... ${done}/${days.length}`);
    progressed(days[0], 0);
    // The days already read are not drawn one by one; the old history stays on the chart until
    // this returns.
    const { history, missing } = await readDays(days, {
      query: (day) => queryDay(this.files, this.page.device(), day, GROUP),
      cancel: () => this.transport.cancelRequestGroup(GROUP),
      isWanted: isCurrent,
      progressed,
    });
    // A newer inquiry or leaving the page has already reset the progress text through stop(), so
    // nothing may be written from here on.
    if (!isCurrent()) return;
    progressed(days.at(-1), days.length);
    this.raw_data.set(history);
    // Days that could not be read are named one to a line, after the others are drawn.
    if (missing.length > 0) void this.message.toast(missing.join('\n'));
  }

  /** Ends the reading that is under way. */
  private stop(): void {
    // Both calls are needed: one makes the waiting inquiry give up before it writes a signal, the
    // other ends its open requests.
    this.queries.cancel();
    this.transport.cancelRequestGroup(GROUP);
    this.daymsg.set('');
  }
}
