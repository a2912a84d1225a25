import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { SeriesBoxesComponent } from '@core/charts/series-boxes.component';
import { dateText, dayText } from '@core/dates';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { DailyHistoryRecord, queryDay } from '../daily-history';
import { inParallel } from '../in-parallel';
import { isDesktopLayout } from '../layout';
import { daysOf } from '../ranges';
import { ReportFrameComponent } from '../report-frame.component';
import { ReportRangeComponent } from '../report-range.component';
import {
  DailySeries,
  MAIN_SENSORS,
  OTHER_SENSORS,
  PHONE_SENSORS,
  SENSORS,
  curtainSeries,
  relaySeries,
} from './daily-series';

const GROUP = 'daily-report';

const byTime = (one: DailyHistoryRecord, other: DailyHistoryRecord) =>
  Number(one.time > other.time) - Number(one.time < other.time);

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

  protected readonly isDesktop = isDesktopLayout();
  protected readonly isShowAllSensor = signal(false);
  protected readonly start_date = signal('');
  protected readonly end_date = signal(dateText(new Date()));
  protected readonly daymsg = signal('');

  protected readonly sensors = this.isDesktop ? MAIN_SENSORS : PHONE_SENSORS;
  protected readonly otherSensors = OTHER_SENSORS;
  protected readonly nets = computed(() => curtainSeries(this.page.deviceNames()));
  protected readonly switches = computed(() => relaySeries(this.page.relayNames()));
  protected readonly ticked = signal<ReadonlySet<DailySeries>>(new Set([SENSORS.temperature]));

  private readonly raw_data = this.page.perDevice<readonly DailyHistoryRecord[]>(() => []);
  private readonly isTemperatureChecked = computed(() => this.ticked().has(SENSORS.temperature));
  /** A record whose temperature cannot be read is left out while the temperature is drawn. */
  private readonly rows = computed(() => {
    const all = this.raw_data();
    if (!this.isTemperatureChecked()) return all;
    const readable = all.filter(({ temperature }) => temperature !== undefined);
    return readable.length === all.length ? all : readable;
  });
  protected readonly report = computed(() => ({
    rows: this.rows(),
    labelOf: ({ date, time }: DailyHistoryRecord) => `${date}\n${time.slice(0, 5)}`,
    series: [...Object.values<DailySeries>(SENSORS), ...this.nets(), ...this.switches()].filter(
      (series) => this.ticked().has(series),
    ),
    turned: !this.isDesktop,
    slider: true,
    markable: true,
  }));

  private readonly queries = new Latest();

  constructor() {
    this.page.whenLeft(() => this.stop());
  }

  protected async inquiry(): Promise<void> {
    this.stop();
    if (!this.end_date()) {
      void this.message.toast('请选择结束日期');
      return;
    }
    const isCurrent = this.queries.next();
    const days = daysOf(this.start_date(), this.end_date());
    const records: DailyHistoryRecord[][] = days.map(() => []);
    const failures = new Map<string, string[]>();
    let done = 0;
    await inParallel(days, async (day, index) => {
      if (!isCurrent()) return;
      this.daymsg.set(`获取${day}... ${done}/${days.length}`);
      try {
        const read = await queryDay(this.files, this.page.device(), day, GROUP);
        records[index] = read.sort(byTime);
      } catch (failure) {
        const why = failureText(failure);
        // Devices may refuse a day that is still to come: nothing is missing there.
        if (day <= dayText(new Date())) failures.set(why, [...(failures.get(why) ?? []), day]);
      }
      done++;
    });
    if (!isCurrent()) return;
    this.daymsg.set(`获取${days.at(-1)}... ${done}/${days.length}`);
    this.raw_data.set(records.flat());
    for (const [why, missing] of failures) void this.message.toast(`${missing.join(' ')}: ${why}`);
  }

  /** Ends the reading that is under way. */
  private stop(): void {
    this.queries.cancel();
    this.transport.cancelRequestGroup(GROUP);
    this.daymsg.set('');
  }
}
