import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { ChartComponent } from './chart.component';
import { LineReport, ReportSeries, columnOf, lineReportOption } from './line-report';
import { PHONE_GROUPS, WHOLE, Zoom, average, stretchOf, thinned } from './thinning';

/** Draws a report of any length; ticking a series keeps the part that the user has zoomed into. */
@Component({
  selector: 'app-line-report',
  imports: [ChartComponent],
  template: `
    <app-chart
      [option]="option()"
      [label]="label()"
      [theme]="theme()"
      [merge]="true"
      (zoomed)="zoom.set($event)"
      (redrawn)="kind.set($event)"
      (hid)="hide($event)"
      (restored)="restore()"
    />
  `,
  styles: `
    :host {
      display: grid;
      min-width: 0;
      min-height: 0;
    }
  `,
})
export class LineReportComponent<Row> {
  readonly report = input.required<LineReport<Row>>();
  readonly label = input.required<string>();
  readonly theme = input<'dark'>();

  private readonly rows = computed(() => this.report().rows);
  protected readonly zoom = linkedSignal<ArrayLike<Row>, Zoom>({
    source: this.rows,
    computation: () => WHOLE,
  });
  protected readonly kind = signal('line');
  private readonly isMarked = signal(false);
  /** Names of the lines that the user has hidden by the legend. A line that is ticked anew is shown. */
  protected readonly hidden = linkedSignal<readonly string[], readonly string[]>({
    source: () => this.report().series.map(({ name }) => name),
    computation: (names, previous) => previous?.value.filter((name) => names.includes(name)) ?? [],
  });
  private readonly groups = computed(() => (this.report().turned ? PHONE_GROUPS : undefined));
  private readonly stretch = computed(() =>
    stretchOf(this.rows().length, this.zoom(), this.groups()),
  );
  private readonly means = computed(() => {
    const rows = this.rows();
    return once((series: ReportSeries<Row>) => average(columnOf(rows, series)));
  });
  private readonly points = computed(() => {
    const rows = this.rows();
    const stretch = this.stretch();
    const { from, to } = stretch;
    return once((series: ReportSeries<Row>) => thinned(columnOf(rows, series, from, to), stretch));
  });

  protected readonly option = computed(() => {
    const report = this.report();
    return lineReportOption(report, {
      zoom: this.zoom(),
      kind: this.kind(),
      isMarked: this.isMarked(),
      mark: () => this.isMarked.update((isMarked) => !isMarked),
      hidden: this.hidden(),
      means: report.series.map(this.means()),
      stretch: this.stretch(),
      points: report.series.map(this.points()),
    });
  });

  /** The chart also names hidden lines that are no longer part of the report. */
  protected hide(names: readonly string[]): void {
    const drawn = this.report().series.map(({ name }) => name);
    this.hidden.set(drawn.filter((name) => names.includes(name)));
  }

  protected restore(): void {
    this.zoom.set([...WHOLE]);
    this.kind.set('line');
    this.isMarked.set(false);
    this.hidden.set([]);
  }
}

/** Remembers the result of `work` for each series, so that ticking another one repeats nothing. */
function once<S, T>(work: (series: S) => T): (series: S) => T {
  const known = new Map<S, T>();
  return (series) => {
    if (!known.has(series)) known.set(series, work(series));
    return known.get(series)!;
  };
}
