import type { ChartOption } from './chart.component';

/** A quantity that a report can draw: a tick box and, when it is ticked, a line. */
export interface ReportSeries<Row> {
  /** On the tick box */
  readonly label: string;
  /** In the chart */
  readonly name: string;
  readonly valueOf: (row: Row) => string | number | undefined;
  /** For a line that is drawn smaller than it reads */
  readonly inWords?: (value: number) => string;
}

export interface LineReport<Row> {
  readonly title: string;
  readonly rows: readonly Row[];
  readonly labelOf: (row: Row) => string;
  /** The ticked ones, in the order of their lines */
  readonly series: readonly ReportSeries<Row>[];
  /** Drawn on its side, for a phone that is turned to read it: categories run upwards. */
  readonly turned?: boolean;
  /** A slider beside the zoom by wheel, drag and pinch */
  readonly slider?: boolean;
  readonly background?: string;
}

/** Lines over the rows of a report, each with its average, to zoom into and to save. */
export function lineReportOption<Row>(report: LineReport<Row>): ChartOption {
  const { title, rows, series, turned = false, slider = false } = report;
  const categories = {
    type: 'category',
    boundaryGap: false,
    data: rows.map(report.labelOf),
    axisLabel: {
      rotate: 45,
      hideOverlap: true,
      ...(turned && { inside: true, margin: 20, fontSize: 10 }),
    },
  };
  const values = {
    type: 'value',
    inverse: turned,
    axisLabel: turned ? { rotate: 90, fontSize: 17 } : {},
  };
  const zoomed = turned ? { yAxisIndex: 0 } : { xAxisIndex: 0 };
  return {
    backgroundColor: report.background ?? 'transparent',
    title: { text: title, left: 8, top: 4, textStyle: { fontSize: 16 } },
    legend: { type: 'scroll', top: 36, left: 8, right: 8, data: series.map(({ name }) => name) },
    tooltip: { trigger: 'axis' },
    toolbox: {
      top: 4,
      right: 8,
      feature: {
        dataView: { readOnly: true },
        magicType: { type: ['line', 'bar'] },
        restore: {},
        saveAsImage: {},
      },
    },
    grid: {
      // Its labels stand within these edges, too.
      outerBoundsMode: 'same',
      top: 80,
      left: 8,
      right: slider && turned ? 48 : 16,
      bottom: slider && !turned ? 48 : 8,
    },
    dataZoom: [{ type: 'inside', ...zoomed }, ...(slider ? [{ type: 'slider', ...zoomed }] : [])],
    xAxis: turned ? values : categories,
    yAxis: turned ? categories : values,
    series: series.map(({ name, valueOf, inWords }) => ({
      name,
      type: 'line',
      connectNulls: true,
      data: rows.map(valueOf),
      label: turned ? { show: true, rotate: 90 } : undefined,
      tooltip: inWords && { valueFormatter: inWords },
      markLine: {
        label: { formatter: '{b} {c}', position: 'insideEndTop' },
        data: [{ type: 'average', name: '平均值' }],
      },
    })),
  };
}
