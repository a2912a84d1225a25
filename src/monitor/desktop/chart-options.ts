import { ChartOption } from '@core/charts/chart.component';
import { CostItem, SaleData, Waterfall } from './operation-data';

const LIGHT_GREY = '#d3d3d3';
const WHITE = '#ffffff';

/** Tell the slices and series apart, in this order and from the start again. */
const COLORS = ['#1afffd', '#2e7cff', '#ffcb89', '#005ea1', '#0ad5ff'];

type Band = readonly [end: number, color: string];

/** Each band ends at its fraction of the scale. */
const LOW_NORMAL_HIGH: readonly Band[] = [
  [0.1, '#a2a9ff'],
  [0.2, '#94adff'],
  [0.3, '#88b2ff'],
  [0.7, '#00FF00'],
  [1, '#FF0000'],
];

const LIGHT_BANDS: readonly Band[] = [
  [0.3, '#00FF00'],
  [0.4, '#a2a9ff'],
  [0.5, '#94adff'],
  [0.7, '#88b2ff'],
  [1, '#FF0000'],
];

interface Scale {
  title: string;
  unit: string;
  max: number;
  bands: readonly Band[];
}

const GAUGES = {
  temperature: { title: '温度', unit: '℃', max: 50, bands: LOW_NORMAL_HIGH },
  humidity: { title: '湿度', unit: '%', max: 100, bands: LOW_NORMAL_HIGH },
  lux: { title: '光照', unit: 'KLUX', max: 100, bands: LIGHT_BANDS },
  co2: { title: 'CO2', unit: 'X100 PPM', max: 20, bands: LOW_NORMAL_HIGH },
  ph: { title: 'pH', unit: 'pH', max: 14, bands: LOW_NORMAL_HIGH },
  ec: { title: 'EC', unit: 'mS/cm', max: 4, bands: LOW_NORMAL_HIGH },
} as const satisfies Record<string, Scale>;

export type GaugeName = keyof typeof GAUGES;

/** A half circle in coloured bands, with a thin outer ring that is light as far as the value reaches. */
export function gaugeOption(name: GaugeName, value: number | undefined): ChartOption {
  const { title, unit, max, bands } = GAUGES[name];
  const reached = Math.min(1, Math.max(0, (value ?? 0) / max));
  const halfCircle = {
    type: 'gauge',
    startAngle: 180,
    endAngle: 0,
    center: ['50%', '70%'],
    radius: '100%',
    min: 0,
    max,
  };
  const known = value !== undefined;
  return {
    title: { text: title, left: 'center', top: 0, textStyle: { color: WHITE, fontSize: 14 } },
    series: [
      {
        ...halfCircle,
        splitNumber: 5,
        axisLine: { lineStyle: { width: 20, color: bands } },
        axisTick: { length: 20, distance: -20, lineStyle: { color: '#0003' } },
        splitLine: { length: 20, distance: -20, lineStyle: { color: '#0008', width: 2 } },
        axisLabel: { show: false },
        pointer: { show: known, width: 4, length: '70%', itemStyle: { color: WHITE } },
        detail: {
          show: known,
          formatter: `{value}${unit}`,
          offsetCenter: [0, 22],
          color: WHITE,
          fontSize: 20,
          fontWeight: 'bold',
        },
        data: [{ value: value ?? 0 }],
      },
      {
        ...halfCircle,
        axisLine: {
          lineStyle: {
            width: 4,
            color: [
              [reached, LIGHT_GREY],
              [1, '#b8dcff'],
            ],
          },
        },
        axisTick: { show: false },
        splitLine: { show: false },
        axisLabel: { show: false },
        pointer: { show: false },
        detail: { show: false },
        data: [],
      },
    ],
  };
}

const plainAxes = (labels: readonly string[]) => {
  const axisLabel = { color: LIGHT_GREY, fontSize: 14 };
  return {
    xAxis: { type: 'category', data: labels, axisLabel },
    yAxis: { type: 'value', axisLabel, splitLine: { show: false } },
  };
};

const centredTitle = (text: string) => ({
  text,
  left: 'center',
  textStyle: { color: WHITE, fontSize: 16 },
});

const legend = { textStyle: { color: LIGHT_GREY, fontSize: 14 } };

export function waterfallOption(name: string, { names, start_data, end_data }: Waterfall) {
  const invisible = { color: 'transparent', borderColor: 'transparent' };
  return {
    grid: { left: 80, right: 16, top: 24, bottom: 32 },
    tooltip: {
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      formatter: ([base]: { name: string; seriesName: string; value: number }[]) =>
        base && `${base.name}\n${base.seriesName} : ${base.value}`,
    },
    ...plainAxes(names),
    series: [
      {
        name,
        type: 'bar',
        stack: 'total',
        itemStyle: invisible,
        emphasis: { itemStyle: invisible },
        data: start_data,
      },
      {
        name: '渠道',
        type: 'bar',
        stack: 'total',
        itemStyle: { color: COLORS[0] },
        data: end_data,
      },
    ],
  } satisfies ChartOption;
}

export function pieOption(
  name: string,
  slices: readonly CostItem[],
  colors: readonly string[] = COLORS,
): ChartOption {
  return {
    title: centredTitle(name),
    tooltip: { trigger: 'item', formatter: '{a}\n{b} : {c} ({d}%)' },
    legend: { ...legend, left: 0, bottom: 0, data: slices.map((s) => s.name) },
    series: [
      {
        name,
        type: 'pie',
        radius: '55%',
        minShowLabelAngle: 1,
        center: ['50%', '50%'],
        // Short lines leave the shares room in a narrow place.
        labelLine: { length: 8, length2: 6 },
        label: {
          bleedMargin: 0,
          formatter: ({ percent }: { percent: number }) => `${Math.round(percent)}%`,
          color: LIGHT_GREY,
          fontSize: 14,
        },
        data: slices.map((slice, i) => ({
          name: slice.name,
          value: slice.value,
          itemStyle: { color: colors[i % colors.length] },
        })),
      },
    ],
  };
}

export function compareOption(name: string, compare: SaleData['compare']): ChartOption {
  return {
    title: centredTitle(name),
    tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' } },
    legend: { ...legend, orient: 'vertical', left: 0, top: 40, data: compare.names },
    grid: { left: 130, right: 60, top: 84, bottom: 32 },
    ...plainAxes(compare.moth),
    series: compare.names.map((series, i) => ({
      name: series,
      type: 'bar',
      itemStyle: { color: COLORS[i % COLORS.length] },
      data: compare.data[i],
      markPoint: {
        data: [
          { type: 'max', name: '最大值' },
          { type: 'min', name: '最小值' },
        ],
      },
      markLine: {
        label: { color: LIGHT_GREY, textBorderWidth: 0 },
        data: [{ type: 'average', name: '平均值' }],
      },
    })),
  };
}

/** One line over its labels; a title makes it a smooth one. */
export function lineOption(
  name: string,
  labels: readonly string[],
  values: readonly (number | string)[],
  title?: string,
): ChartOption {
  const axis = {
    axisLine: { lineStyle: { color: '#00ff00' } },
    axisLabel: { color: '#00ff00', fontSize: 14 },
    splitLine: { show: false },
  };
  return {
    title: title === undefined ? undefined : centredTitle(title),
    tooltip: { trigger: 'axis' },
    grid: { left: 46, top: title === undefined ? 30 : 44, right: 32, bottom: 40 },
    xAxis: { type: 'category', boundaryGap: false, data: labels, ...axis },
    yAxis: { type: 'value', scale: true, ...axis },
    series: [
      {
        name,
        type: 'line',
        smooth: title !== undefined,
        itemStyle: { color: '#1afffd' },
        lineStyle: { color: '#1afffd' },
        data: values,
      },
    ],
  };
}
