/*
 * Supplies the sample time points for each edition and turns them into text lines and chart
 * options. Both functions take the points and the words as arguments and keep no state, so a page
 * can feed them one list and get matching results. Values stay texts throughout, as the lines only
 * join them and the chart gets them unchanged.
 */
import { ChartOption } from '@core/charts/chart.component';
import { REPORT_TITLE } from '@core/charts/report-parts';
import { Texts } from '@core/i18n/language';
import { ConfigStore } from '../store/config-store';
import { programme } from './programme.texts';

/** What the greenhouse shall be like from one time of the day on; numbers are texts. */
interface CurveTimePoint {
  readonly time: string;
  readonly stdtemp: string;
  readonly mintemp: string;
  readonly maxtemp: string;
  readonly stdhumi: string;
  readonly lowhumi: string;
  readonly highhumi: string;
  readonly keepWarnPlan: string;
  readonly ventilatePlan: string;
  readonly coolingPlan: string;
}

/**
 * Spread last into each point, so a key added here would override the point's own value. For now
 * it shares none with `time`, `stdtemp` and `maxtemp`.
 */
const USUAL = {
  ...{ mintemp: '16', stdhumi: '60', lowhumi: '45', highhumi: '70' },
  ...{ keepWarnPlan: '方案1', ventilatePlan: '方案2', coolingPlan: '方案3' },
};

/** No controller keeps a curve yet. Standard ones show what it will look like. */
export const TIME_POINTS: Readonly<Record<ConfigStore['edition'], readonly CurveTimePoint[]>> = {
  standard: [
    { time: '00:00', stdtemp: '18', maxtemp: '20', ...USUAL },
    { time: '07:00', stdtemp: '25', maxtemp: '30', ...USUAL },
  ],
  pro: [],
};

type Words = Texts<typeof programme>;

/** A time point in words, line by line */
export function pointLines(point: CurveTimePoint, uis: Words): string[] {
  // The order matters to the curve page, which styles lines by position: the first bold, the
  // second and third indented. At 07:00 the second line carries 25, 16 and 30.
  return [
    `${uis.startTime}:${point.time}`,
    `${uis.standard}${point.stdtemp}, ${uis.min}${point.mintemp}, ${uis.max}${point.maxtemp}`,
    `${uis.stdhumility}${point.stdhumi}%, ${uis.low}${point.lowhumi}%, ${uis.high}${point.highhumi}%`,
    `${uis.keepWarm}${uis.plan}-${point.keepWarnPlan}`,
    `${uis.ventilate}${uis.plan}-${point.ventilatePlan}`,
    `${uis.cooling}${uis.plan}-${point.coolingPlan}`,
  ];
}

const WHITE = '#ffffff';

export function curveOption(points: readonly CurveTimePoint[], uis: Words): ChartOption {
  const axisLine = { lineStyle: { color: WHITE } };
  // Takes one value per point in the order of `points`, the same order as the categories of the x
  // axis. That is what ties 18 to 00:00 and 25 to 07:00 on the standard line; filtering one of
  // them alone would shift the curve.
  const line = (name: string, color: string, value: (point: CurveTimePoint) => string) => ({
    type: 'line',
    name,
    color,
    data: points.map(value),
  });
  const standard = line(uis.standard, '#0000ff', ({ stdtemp }) => stdtemp);
  const series = [
    line(uis.min, '#ffff00', ({ mintemp }) => mintemp),
    // Blue alone would be lost on the dark ground.
    {
      ...standard,
      label: { show: true, position: 'bottom', color: WHITE },
      lineStyle: { width: 3, shadowColor: WHITE, shadowBlur: 6 },
    },
    line(uis.max, '#00ff00', ({ maxtemp }) => maxtemp),
  ];
  return {
    backgroundColor: 'transparent',
    title: { ...REPORT_TITLE, text: uis.temp_config, textStyle: { fontSize: 16, color: WHITE } },
    toolbox: { top: 4, right: 8, feature: { saveAsImage: {} } },
    legend: { top: 36, left: 8, textStyle: { color: WHITE } },
    grid: { top: 84, left: 8, right: 24, bottom: 8, outerBoundsMode: 'same' },
    xAxis: { type: 'category', data: points.map(({ time }) => time), axisLine },
    yAxis: { type: 'value', axisLine },
    series,
  };
}
