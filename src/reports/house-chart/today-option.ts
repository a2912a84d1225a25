import type { ChartOption } from '@core/charts/chart.component';
import { REPORT_TITLE, reportToolbox } from '@core/charts/report-parts';
import { DailyHistory, timeOf, valueOf } from '../daily-history';

/** Each drawn at a scale at which all four stand beside each other; the temperature is written in tenths. */
const SERIES = [
  { name: '室内温度*10℃', color: '#4992ff', quantity: 'temperature', divisor: 1 },
  { name: '室内湿度', color: '#049488', quantity: 'humidity', divisor: 10 },
  { name: '室内光照/100LUX', color: '#FFA500', quantity: 'light', divisor: 100 },
  { name: '二氧化碳/10PPM', color: '#2c8c02', quantity: 'co2', divisor: 10 },
] as const;

/** A zone's day as bars, one group for each record. */
export function todayOption(history: DailyHistory): ChartOption {
  const records = [...history.moments.keys()];
  return {
    backgroundColor: '#100c2a',
    title: {
      ...REPORT_TITLE,
      text: '今日温室环境数据',
      subtext: 'House enviroment data of today',
    },
    tooltip: { trigger: 'axis' },
    legend: { type: 'scroll', top: 56, left: 8, right: 8, data: SERIES.map(({ name }) => name) },
    toolbox: reportToolbox({ readOnly: false }),
    grid: { outerBoundsMode: 'same', top: 110, left: 8, right: 48, bottom: 8 },
    xAxis: { type: 'category', data: records.map((record) => timeOf(history, record).time) },
    yAxis: { type: 'value' },
    series: SERIES.map(({ name, color, quantity, divisor }) => ({
      name,
      type: 'bar',
      itemStyle: { color },
      data: records.map((record) => valueOf(history, record, quantity, divisor)),
      markPoint: {
        data: [
          { type: 'max', name: 'Max' },
          { type: 'min', name: 'Min' },
        ],
      },
      markLine: { data: [{ type: 'average', name: 'Avg' }] },
    })),
  };
}
