import type { ChartOption } from './chart.component';
import { EXTREMES, REPORT_TITLE, ZOOM_SLIDER, reportToolbox } from './report-parts';
import { Stretch, Zoom, labelledRows } from './thinning';

/** A quantity that a report can draw: a tick box and, when it is ticked, a line. */
export interface ReportSeries<Row> {
  /** Text on the tick box */
  readonly label: string;
  /** Name of the line in the chart */
  readonly name: string;
  readonly valueOf: (row: Row) => string | number | undefined;
  /** Text of a value in the tooltip, for a line that is drawn at another scale than it is read */
  readonly inWords?: (value: number) => string;
}

export interface LineReport<Row> {
  readonly title: string;
  readonly rows: ArrayLike<Row>;
  readonly labelOf: (row: Row) => string;
  /** The ticked series, in the order of their lines */
  readonly series: readonly ReportSeries<Row>[];
  /** Drawn on its side, for a phone that is turned to read it: categories run upwards. */
  readonly turned?: boolean;
  /** A tool that marks the highest and the lowest reading of each line */
  readonly markable?: boolean;
  /** A slider beside the zoom by wheel, drag and pinch */
  readonly slider?: boolean;
  readonly background?: string;
}

/** Returns the values of a series in the rows `from` up to but not including `to`; NaN where a row has none. */
export function columnOf<Row>(
  rows: ArrayLike<Row>,
  { valueOf }: ReportSeries<Row>,
  from = 0,
  to = rows.length,
): Float64Array {
  const column = new Float64Array(to - from);
  for (let i = 0; i < column.length; i++) {
    const value = valueOf(rows[from + i]!);
    column[i] = value === undefined || value === '' ? NaN : Number(value);
  }
  return column;
}

const FEW = 100;

/**
 * Where the averages are labelled on their lines. Neighbouring averages take different places, so that their
 * labels stand side by side.
 */
const MEAN_PLACES = ['insideEndTop', 'insideMiddleTop', 'insideStartTop'];

interface ReportView {
  readonly zoom: Zoom;
  /** "line" or "bar" */
  readonly kind: string;
  readonly isMarked: boolean;
  readonly mark: () => void;
  /** Names of the series that the user has hidden: they stand in the legend alone */
  readonly hidden: readonly string[];
  /** The average of each series over all rows */
  readonly means: readonly (number | undefined)[];
  /** The part that is shown */
  readonly stretch: Stretch;
  /** The values of each series in that part, as `thinned` returns them */
  readonly points: readonly (readonly number[])[];
}

/**
 * Returns the chart's option: a line for each series of the report and its average, to zoom into and to save.
 *
 * Two axes run along the rows. The one that the user zooms is hidden and covers all rows. The visible one has
 * only the part that is shown, thinned to what the screen can tell apart.
 */
export function lineReportOption<Row>(report: LineReport<Row>, view: ReportView): ChartOption {
  const { title, rows, series, turned = false, slider = false } = report;
  const labelAt = (row: number) => (rows[row] === undefined ? '' : report.labelOf(rows[row]));
  const labels = labelledRows(view.stretch).map(labelAt);
  const categories = {
    type: 'category',
    // The value axis is inverse: the values begin on the right.
    ...(turned && { position: 'right' }),
    boundaryGap: view.kind === 'bar',
    data: labels,
    axisLabel: {
      rotate: 45,
      hideOverlap: true,
      // The label has two lines, the day and the time: the upper one stays below the axis, and away from its
      // neighbour.
      ...(turned
        ? { inside: true, margin: 20, fontSize: 10 }
        : { margin: 28, textMargin: [10, 4], fontSize: 17 }),
    },
  };
  // The pointer is shown on the axis with the rows' labels only.
  const axisPointer = { show: false };
  const max = Math.max(1, rows.length - 1);
  const allRows = { type: 'value', show: false, min: 0, max, axisPointer };
  const values = {
    type: 'value',
    inverse: turned,
    axisPointer,
    axisLabel: turned ? { rotate: 90, fontSize: 17 } : {},
  };
  const ranked = view.means.filter((mean) => mean !== undefined).sort((one, other) => one - other);
  const [start, end] = view.zoom;
  const zoom = { start, end, filterMode: 'none', [turned ? 'yAxisIndex' : 'xAxisIndex']: 1 };
  const sliderZoom = {
    ...ZOOM_SLIDER,
    ...zoom,
    labelFormatter: (row: number) => labelAt(Math.round(row)),
  };
  return {
    animation: false,
    backgroundColor: report.background ?? 'transparent',
    title: { ...REPORT_TITLE, text: title },
    legend: {
      type: 'scroll',
      top: 36,
      left: 8,
      right: 8,
      data: series.map(({ name }) => name),
      selected: Object.fromEntries(series.map(({ name }) => [name, !view.hidden.includes(name)])),
    },
    tooltip: {
      trigger: 'axis',
      formatter: (points: readonly Point[]) => tooltipText(points, report, view.stretch),
    },
    toolbox: reportToolbox(
      { optionToContent: () => dataTable(report) },
      report.markable ? view.mark : undefined,
    ),
    grid: {
      // The axis labels stand within these edges, too.
      outerBoundsMode: 'same',
      top: 80,
      left: turned ? 8 : 24,
      right: slider && turned ? 48 : 16,
      bottom: slider && !turned ? 48 : 8,
    },
    dataZoom: [{ type: 'inside', ...zoom }, ...(slider ? [sliderZoom] : [])],
    xAxis: turned ? values : [categories, allRows],
    yAxis: turned ? [categories, allRows] : values,
    series: series.map((line, i) => {
      const mean = view.means[i];
      return {
        id: line.name,
        name: line.name,
        type: view.kind,
        connectNulls: true,
        data: view.points[i],
        // A single reading has no line, and is seen by its symbol alone.
        showSymbol: turned || labels.length < FEW,
        label: turned ? { show: true, rotate: 90 } : undefined,
        labelLayout: { hideOverlap: true },
        markPoint: view.isMarked ? EXTREMES : undefined,
        markLine:
          mean === undefined
            ? undefined
            : {
                symbol: 'none',
                label: {
                  formatter: `{b} ${Number(mean.toFixed(2))}`,
                  position: MEAN_PLACES[ranked.indexOf(mean) % MEAN_PLACES.length],
                },
                data: [{ name: '平均值', [turned ? 'xAxis' : 'yAxis']: mean }],
              },
      };
    }),
  };
}

interface Point {
  readonly dataIndex: number;
  readonly seriesIndex: number;
  /** The series' colour, as the chart library writes it into texts */
  readonly marker: string;
}

/** Returns the tooltip for what the pointer is on: one row, or a group of rows with the range of its values. */
function tooltipText<Row>(
  points: readonly Point[],
  { rows, labelOf, series }: LineReport<Row>,
  { from, to, step }: Stretch,
): string {
  const [{ dataIndex } = { dataIndex: 0 }] = points;
  const first = from + (step === 1 ? dataIndex : (dataIndex >> 1) * step);
  const end = Math.min(first + step, to);
  const lines = points.map(({ seriesIndex, marker }) => {
    const line = series[seriesIndex]!;
    const { name, inWords = String } = line;
    const measured = columnOf(rows, line, first, end).filter((value) => !isNaN(value));
    const range = new Set([Math.min(...measured), Math.max(...measured)].filter(isFinite));
    return `${marker}${name}: ${[...range].map(inWords).join(' … ') || '-'}`;
  });
  return [rows[first] ? labelOf(rows[first]) : '', ...lines].join('\n');
}

/** Returns a text field with all values of the report, to read and to copy. */
function dataTable<Row>({ rows, labelOf, series }: LineReport<Row>) {
  const table = document.createElement('textarea');
  table.readOnly = true;
  table.style.cssText = 'width: 100%; height: 100%; font-family: monospace; white-space: pre';
  const lines = Array.from(rows, (row, i) => {
    const cells = series.map((line) => {
      const [value = NaN] = columnOf(rows, line, i, i + 1);
      return isNaN(value) ? '' : value;
    });
    return [labelOf(row).replace('\n', ' '), ...cells].join('\t');
  });
  table.value = [['', ...series.map(({ name }) => name)].join('\t'), ...lines].join('\n');
  return table;
}
