import type { ChartOption } from '@core/charts/chart.component';
import { withoutNoise } from '@core/numbers';

/** What the machine records over the day, by its own codes */
export const QUANTITIES = [
  { code: 0, name: 'EC/10', divisor: 10, color: '#4992ff' },
  { code: 1, name: 'pH', divisor: 1, color: '#7cffb2' },
  { code: 2, name: '水温', divisor: 1, color: '#fddd60' },
] as const;

export type QuantityCode = (typeof QUANTITIES)[number]['code'];

/** Values of one quantity by their times */
export type Curves = ReadonlyMap<QuantityCode, ReadonlyMap<string, number>>;

/** Bars beside each other wherever any quantity has a value; times stand in the order of their arrival. */
export function todayOption(curves: Curves, day: string): ChartOption {
  const times = [...new Set([...curves.values()].flatMap((curve) => [...curve.keys()]))];
  return {
    backgroundColor: 'transparent',
    title: { text: '设备跟踪数据', subtext: 'Device trace data', left: 8, top: 4 },
    legend: { top: 64, left: 8, data: QUANTITIES.map(({ name }) => name) },
    tooltip: { trigger: 'axis' },
    toolbox: {
      top: 4,
      right: 8,
      feature: {
        dataView: { readOnly: false },
        magicType: { type: ['line', 'bar'] },
        restore: {},
        saveAsImage: {},
      },
    },
    grid: { outerBoundsMode: 'same', top: 120, left: 8, right: 48, bottom: 8 },
    xAxis: {
      type: 'category',
      data: times.map((time) => day + time),
      // All readings are of today, so the labels leave out the date.
      axisLabel: { formatter: (moment: string) => moment.slice(day.length) },
    },
    yAxis: { type: 'value' },
    series: QUANTITIES.map(({ code, name, divisor, color }) => {
      const curve = curves.get(code);
      return {
        name,
        type: 'bar',
        itemStyle: { color },
        // A quantity that has not been read has no bars, not low ones.
        data: curve ? times.map((time) => withoutNoise((curve.get(time) ?? 0) / divisor)) : [],
        markPoint: {
          symbolSize: 36,
          data: [
            { type: 'max', name: 'Max' },
            { type: 'min', name: 'Min' },
          ],
        },
        markLine: { data: [{ type: 'average', name: 'Avg' }] },
      };
    }),
  };
}
