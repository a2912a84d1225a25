import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { ChartComponent } from './chart.component';
import { LineReport, ReportSeries, columnOf, lineReportOption } from './line-report';
import { WHOLE, Zoom } from './thinning';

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
  protected readonly zoom = linkedSignal<readonly Row[], Zoom>({
    source: this.rows,
    computation: () => WHOLE,
  });
  protected readonly kind = signal('line');
  private readonly isMarked = signal(false);
  /** Read from the rows once, however often a series is ticked. */
  private readonly columns = computed(() => {
    this.rows();
    return new Map<ReportSeries<Row>, Float64Array>();
  });

  protected readonly option = computed(() => {
    const report = this.report();
    const columns = report.series.map((series) => this.columnOf(series));
    return lineReportOption(report, {
      zoom: this.zoom(),
      kind: this.kind(),
      isMarked: this.isMarked(),
      mark: () => this.isMarked.update((isMarked) => !isMarked),
      columns,
    });
  });

  protected restore(): void {
    this.zoom.set([...WHOLE]);
    this.kind.set('line');
    this.isMarked.set(false);
  }

  private columnOf(series: ReportSeries<Row>): Float64Array {
    const known = this.columns();
    const column = known.get(series) ?? columnOf(this.rows(), series);
    known.set(series, column);
    return column;
  }
}
