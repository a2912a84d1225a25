/*
 * Turns one day's history into the option of a bar chart with four series, each marked with its
 * maximum, minimum and average. The divisors bring the values to a similar height: a stored
 * temperature of 253 is drawn as 253 and means 25.3 degrees, while a light of 12000 is drawn as
 * 120. Values are computed afresh from the columns on each call, and the history is not changed.
 */
import type { ChartOption } from '@core/charts/chart.component';
import { REPORT_TITLE, reportToolbox } from '@core/charts/report-parts';
import { DailyHistory, readerOf, timeOf } from '../daily-history';

/** Each drawn at a scale at which all four stand beside each other; the temperature is written in tenths. */
const SERIES = [
  { name: '室内温度*10℃', color: '#4992ff', valueOf: readerOf('temperature', 1) },
  { name: '室内湿度', color: '#049488', valueOf: readerOf('humidity', 10) },
  { name: '室内光照/100LUX', color: '#FFA500', valueOf: readerOf('light', 100) },
  { name: '二氧化碳/10PPM', color: '#2c8c02', valueOf: readerOf('co2', 10) },
];

/** A zone's day as bars, one group for each record. */
export function todayOption(history: DailyHistory): ChartOption {
  // Axis and series both run over these record numbers, so the bar at a place belongs to the time
  // at the same place. The axis is one of categories: a gap in the records takes no room.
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
    series: SERIES.map(({ name, color, valueOf }) => ({
      name,
      type: 'bar',
      itemStyle: { color },
      data: records.map((record) => valueOf(history, record)),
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
