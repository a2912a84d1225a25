/*
 * Reads the daily summaries of one month or several and draws the ticked figures, one row for each
 * day. An inquiry asks month by month and part by part, one request at a time, and redraws after
 * each part that brings days. A failed month is reported and skipped, but repeated timeouts end
 * the whole inquiry. Starting again or leaving the page cancels what is under way.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ReportSeries } from '@core/charts/line-report';
import { SeriesBoxesComponent } from '@core/charts/series-boxes.component';
import { dateText } from '@core/dates';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { Latest } from '@core/polling';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { inRanges, monthsOf } from '../ranges';
import { ReportFrameComponent } from '../report-frame.component';
import { ReportRangeComponent } from '../report-range.component';
import { NO_DATA } from '../widgets/widget-settings';
import {
  DAYS_PER_REPLY,
  MonthlySummaryQueryService,
  MonthlySummaryRecord,
} from './monthly-summary';

/**
 * Ties the requests of an inquiry together, so that stop() can cancel them.
 */
const GROUP = 'month-report';
/**
 * The longest month; a shorter one ends by a reply that is not full.
 */
const DAYS_PER_MONTH = 31;
/**
 * So many months in a row must time out before the rest is given up.
 */
const SILENT_MONTHS = 2;

type MonthSeries = ReportSeries<MonthlySummaryRecord>;

/**
 * The order here is the order of the lines, whatever the order of ticking.
 */
const SERIES: readonly MonthSeries[] = [
  { label: '早上平均温度', name: '早上平均温度', valueOf: (day) => day.morning },
  { label: '晚上平均温度', name: '晚上平均温度', valueOf: (day) => day.evening },
  { label: '白天平均温度', name: '白天平均温度', valueOf: (day) => day.afternoon },
  { label: '最高温度', name: '最高温度', valueOf: (day) => day.high },
  { label: '最低温度', name: '最低温度', valueOf: (day) => day.low },
  { label: '光总量', name: '光总照', valueOf: (day) => day.light },
];

/** A zone's days in figures, over one month or several. */
@Component({
  selector: 'app-month-report',
  imports: [ReportFrameComponent, ReportRangeComponent, SeriesBoxesComponent],
  providers: [DEVICE_PAGE, MonthlySummaryQueryService],
  template: `
    <app-report-frame
      heading="月报报数据"
      [report]="report()"
      [status]="progress()"
      (inquired)="inquiry()"
    >
      <app-series-boxes choices [series]="series" [(ticked)]="ticked" />
      <app-report-range
        range
        unit="月份"
        format="yyyy-MM"
        [(start)]="startMonth"
        [(end)]="endMonth"
      />
    </app-report-frame>
  `,
})
export class MonthReportPage {
  private readonly page = inject(DevicePage);
  private readonly summaries = inject(MonthlySummaryQueryService);
  private readonly transport = inject(TransportService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly series = SERIES;
  /**
   * Nothing is ticked at first, so days that were read show no line until a series is chosen.
   */
  protected readonly ticked = signal<ReadonlySet<MonthSeries>>(new Set());
  protected readonly startMonth = signal('');
  /**
   * The first seven characters of today's date, its year and month.
   */
  protected readonly endMonth = signal(dateText(new Date()).slice(0, 'yyyy-MM'.length));
  protected readonly progress = signal('');

  private readonly days = this.page.perDevice<readonly MonthlySummaryRecord[]>(() => []);
  protected readonly report = computed(() => ({
    rows: this.days(),
    labelOf: ({ date }: MonthlySummaryRecord) => date,
    series: SERIES.filter((series) => this.ticked().has(series)),
  }));

  private readonly queries = new Latest();

  constructor() {
    this.page.whenLeft(() => this.stop());
  }

  /** What was drawn before stays until the first days arrive. */
  protected async inquiry(): Promise<void> {
    // Runs before the date is checked, so a running inquiry ends even when no new one starts.
    this.stop();
    if (!this.endMonth()) {
      void this.message.toast('请选择结束日期');
      return;
    }
    const isCurrent = this.queries.next();
    // Belongs to this inquiry alone: what is drawn is replaced by it, not added to.
    const collected: MonthlySummaryRecord[] = [];
    const months = monthsOf(this.startMonth(), this.endMonth());
    let silent = 0;
    let hasFailed = false;
    // One month after the other keeps the days in order and lets a timeout be noticed before more
    // months are asked.
    for (const [i, month] of months.entries()) {
      this.progress.set(`获取${month}...`);
      try {
        // `first` counts days from zero: with ten days to a reply it would be 0, 10, 20 and 30.
        for (let first = 0; first < DAYS_PER_MONTH; first += DAYS_PER_REPLY) {
          const days = await this.summaries.query(this.page.device(), month, first, {
            group: GROUP,
          });
          // Checked after each wait, before the lists and signals are touched; stop() has already
          // cleared the progress text.
          if (!isCurrent()) return;
          // Any reply, even an empty one, shows that the device is there.
          silent = 0;
          collected.push(...days);
          // A copy, because a signal given the same array again would not count as changed. An
          // empty reply leaves the older chart standing.
          if (days.length > 0) this.days.set([...collected]);
          // A reply that is not full is the last of its month, which spares a request for days
          // that do not exist.
          if (days.length < DAYS_PER_REPLY) break;
        }
      } catch (failure) {
        if (!isCurrent()) return;
        // Keeps the closing text from saying that there is no data when the reading failed.
        hasFailed = true;
        // Only timeouts in a row count. If the second and third of five months time out, the first
        // toast names the second month, the next one names the third to the fifth, and the loop
        // ends. Days collected before a failure stay.
        silent = failure === 'timeout' ? silent + 1 : 0;
        // It is off: each further month would take as long.
        const missing = silent < SILENT_MONTHS ? [month] : months.slice(i);
        const range = inRanges(new Set(missing), months);
        void this.message.toast(`${range}:${failureText(failure)}`);
        if (silent === SILENT_MONTHS) break;
      }
    }
    // The chart may still show other months.
    this.progress.set(collected.length > 0 || hasFailed ? '' : NO_DATA);
  }

  /** Ends the reading that is under way. */
  private stop(): void {
    // Makes the waiting inquiry return at its next check, while the line below ends the request it
    // waits for.
    this.queries.cancel();
    this.transport.cancelRequestGroup(GROUP);
    this.progress.set('');
  }
}
