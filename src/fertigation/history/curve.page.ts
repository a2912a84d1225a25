/*
 * Draws the irrigations of one valve as lines, by day or by month. The query form emits what is
 * wanted, `query` sends it to the machine, and the parsed answer lands in `result`. The chart is
 * computed from `result` and the ticked series, so ticking a box redraws it without asking the
 * machine again. Answers that a later query has overtaken are dropped.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LineReport, ReportSeries } from '@core/charts/line-report';
import { LineReportComponent } from '@core/charts/line-report.component';
import { SeriesBoxesComponent } from '@core/charts/series-boxes.component';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ValveHistoryQueryService } from '@core/services/machine-valves';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { BusyComponent } from '@core/ui/busy.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { HistoryQuery, HistoryQueryComponent } from './history-query.component';
import { history } from './history.texts';
import { IrrigationRow, longDate, readIrrigations } from './irrigation-history';

type Series = ReportSeries<IrrigationRow>;

/** The irrigations of one valve as lines. */
@Component({
  selector: 'app-curve',
  imports: [
    IonContent,
    BusyComponent,
    HistoryQueryComponent,
    LineReportComponent,
    PageHeaderComponent,
    SeriesBoxesComponent,
  ],
  providers: [DEVICE_PAGE, ValveHistoryQueryService],
  template: `
    <app-page-header
      [heading]="page.device().name"
      [backText]="uis.return"
      (back)="page.back('/fertilizer')"
    />
    <ion-content>
      <div class="page">
        <section class="card"><app-history-query (queried)="query($event)" /></section>
        <section class="card">
          <app-series-boxes [series]="boxes" [(ticked)]="ticked" />
          <app-line-report theme="dark" [report]="report()" [label]="uis.chart" />
        </section>
      </div>
      <app-busy slot="fixed" [text]="queries() > 0 ? uis.asking : ''" />
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    app-line-report {
      height: min(100vw, 75vh);
    }
    /* The chart has a wide screen to itself, beside what it is asked for. */
    @media (width >= 1200px) {
      .page {
        grid-template-columns: 420px minmax(0, 1fr);
        align-items: start;
        max-width: none;
      }
      app-line-report {
        height: calc(100vh - 190px);
      }
    }
  `,
})
export class CurvePage {
  protected readonly page = inject(DevicePage);
  private readonly records = inject(ValveHistoryQueryService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(history);
  /**
   * `label` comes from the texts of the page, while `name` is fixed.
   */
  private readonly litres: Series = {
    label: this.uis.gross,
    name: '总量(升)',
    valueOf: (row) => row.litres,
  };
  private readonly seconds: Series = {
    label: this.uis.second,
    name: '时长(秒)',
    valueOf: (row) => row.seconds,
  };
  private readonly ec: Series = {
    label: this.uis.ec,
    name: 'EC(us/cm)',
    valueOf: (row) => row.ec,
  };
  /**
   * The rows carry pH in tenths and it is drawn as it comes, so 65 on the chart means pH 6.5.
   */
  private readonly ph: Series = { label: this.uis.ph, name: 'pH(x10)', valueOf: (row) => row.ph };
  protected readonly boxes = [this.seconds, this.litres, this.ec, this.ph];
  /**
   * Holds the same objects as `boxes` in another order. They must stay the same objects, because
   * `ticked` is a set and finds its members by identity, not by content.
   */
  private readonly lines = [this.litres, this.seconds, this.ec, this.ph];

  /**
   * Starts as an empty set, so the report has no series until one is ticked.
   */
  protected readonly ticked = this.page.perDevice<ReadonlySet<Series>>(() => new Set());
  /**
   * `by` is kept with the rows it belongs to, so the labels fit what is drawn even while a query
   * of the other kind is under way.
   */
  private readonly result = this.page.perDevice<{
    by: HistoryQuery['by'];
    rows: readonly IrrigationRow[];
  }>(() => ({ by: 'day', rows: [] }));
  /**
   * For days, `20200319 10:20:30` is split into a line for the date and one for the time; for
   * months the date is shown as the machine sent it.
   */
  protected readonly report = computed<LineReport<IrrigationRow>>(() => {
    const { by, rows } = this.result();
    return {
      title: this.page.device().name,
      rows,
      labelOf: by === 'day' ? longDate : (row) => row.date,
      series: this.lines.filter((line) => this.ticked().has(line)),
    };
  });
  private readonly latest = new Latest();
  /** Still to be answered */
  protected readonly queries = signal(0);
  private readonly form = viewChild.required(HistoryQueryComponent);

  constructor() {
    // The form is a required view child and reading it before the view exists throws, so it is
    // read inside the callback, not in the constructor itself.
    this.page.whenOpened(() => void this.form().readValves());
  }

  protected async query({ by, range }: HistoryQuery): Promise<void> {
    // Without a valve or a first day there is nothing to ask, and the chart stays as it is.
    if (!range) return;
    const { valve } = range;
    // Decides how much of each date is sent: `20200319` stays whole for days and becomes `202003`
    // for months.
    const isByDay = by === 'day';
    // Months are asked for as months here.
    const [first, last] = [range.first, range.last].map((day) => day.slice(0, isByDay ? 8 : 6));
    // One `latest` serves both kinds of query, since they fill the same chart. It is taken before
    // sending, so that both the failure and the answer can be checked against it.
    const isCurrent = this.latest.next();
    const fail = (why = '') => {
      // Dates of equal length made of digits compare correctly as strings. A month query from
      // `202005` to `202003` that fails with a reason thus names `202003`.
      const earlier = first! < last! ? first : last;
      const text = isByDay || !why ? '查询名称配置异常' : `${earlier}:${why}`;
      if (isCurrent()) void this.message.toast(text);
    };
    // A count rather than a flag, because queries can overlap and the busy text has to stay until
    // the last one is answered.
    this.queries.update((count) => count + 1);
    const answer = await this.page.send(
      (machine) => this.records.send(machine, first!, last!, isByDay ? '0' : '1', `${valve}|`),
      fail,
    );
    // Counts down before the check below, so that an overtaken answer is counted as well.
    this.queries.update((count) => count - 1);
    if (!answer || !isCurrent()) return;
    const { rows, isWhole } = readIrrigations(answer.value);
    this.result.set({ by, rows });
    // The rows before the first broken one are already drawn; the message only tells that the
    // answer was cut short there.
    if (!isWhole) fail();
  }
}
