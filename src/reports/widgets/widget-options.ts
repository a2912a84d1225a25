/*
 * Turns the settings of an embedded chart, and the device's answer once there is one, into a chart
 * option. Each exported builder picks its entries from the settings, converts sizes and values
 * with the shared helpers and passes the result through widgetOption. Without an answer the line
 * and the pie give nothing, while the columns and the gauge already draw what the settings hold.
 * An answer that does not fit the slices of a pie throws, which the calling widget turns into a
 * toast.
 */
import type { ChartOption } from '@core/charts/chart.component';
import { CutReply } from '@core/failure';
import { SensorCurve } from '@core/services/sensor-curve';
import {
  WidgetSettings,
  curveLabels,
  curveValues,
  groupIn,
  listIn,
  percent,
  percents,
  scaledBy,
  widgetOption,
} from './widget-settings';

/** Categories run along the bottom, or else up the side. */
function axes(settings: WidgetSettings, labels: readonly string[], lineColor: unknown) {
  // Shared by both axes, so labels and lines look the same whichever way the categories run.
  const look = {
    axisLabel: { color: settings['label_style_color'] },
    axisLine: { lineStyle: { color: lineColor } },
  };
  const categories = { type: 'category', data: labels, ...look };
  const values = { type: 'value', ...look };
  // Any truthy setting puts the categories along the bottom; a missing one, false or 0 puts them
  // up the side.
  return settings['Axistype']
    ? { xAxis: categories, yAxis: values }
    : { xAxis: values, yAxis: categories };
}

export function lineOption(settings: WidgetSettings, curve?: SensorCurve): ChartOption | undefined {
  if (!curve) return undefined;
  // Only the boolean true takes symbol and size from the settings. Otherwise the points fall back
  // to an empty circle of size 5, while showSymbol itself is passed on unchanged.
  const hasSymbols = settings['showSymbol'] === true;
  // Common to the marks of the highest and the lowest point.
  const mark = { symbolSize: 30, label: { show: true, color: 'rgb(55,149,255)', fontSize: 10 } };
  return widgetOption(settings, {
    tooltip: { trigger: 'axis' },
    ...axes(settings, curveLabels(curve.labels), settings['line_style_color']),
    series: [
      {
        type: 'line',
        data: curveValues(curve.values, settings['divisor']),
        smooth: settings['smooth'],
        showSymbol: settings['showSymbol'],
        symbol: hasSymbols ? settings['symbol'] : 'emptyCircle',
        symbolSize: hasSymbols ? settings['symbolSize'] : 5,
        label: settings['series_label'],
        itemStyle: { color: settings['item_color'] },
        lineStyle: settings['series_line'],
        areaStyle: settings['area_style'],
        markPoint: {
          data: [
            { type: 'max', name: 'Max', ...mark },
            { type: 'min', name: 'Min', ...mark },
          ],
        },
      },
    ],
  });
}

/** Stands there before any data, too. */
export function columnOption(settings: WidgetSettings, curve?: SensorCurve): ChartOption {
  // These come out undefined when the settings have no such entry.
  const { top, right, bottom, left, containLabel } = groupIn(settings, 'grid');
  // Without a curve the labels and the values are both empty lists, so the axes and the grid are
  // drawn with no bars. The axis lines are white here, not taken from the settings as for the
  // line.
  return widgetOption(settings, {
    tooltip: {},
    grid: {
      top: percent(top),
      right: percent(right),
      bottom: percent(bottom),
      left: percent(left),
      containLabel,
    },
    ...axes(settings, curve ? curveLabels(curve.labels) : [], 'rgb(255,255,255)'),
    series: [
      {
        type: 'bar',
        data: curveValues(curve?.values ?? [], settings['divisor']),
        label: settings['label'],
        itemStyle: { color: settings['color'] },
        barWidth: settings['barWidth'],
      },
    ],
  });
}

/** The device answers with values by the places of their slices, from 0. */
export function pieOption(
  settings: WidgetSettings,
  values?: Readonly<Record<string, unknown>>,
): ChartOption | undefined {
  if (!values) return undefined;
  // Object turns a null slice into an empty object and leaves real objects as they are, so the
  // code below can treat each as a group of settings.
  const slices = listIn(settings, 'data').map((slice) => Object(slice) as WidgetSettings);
  // A value needs a slice at its place: with three slices the places 0 to 2 fit, and an answer
  // with "3" throws. The reverse is allowed: a slice without a value keeps what the settings say.
  if (!Object.keys(values).every((place) => place in slices)) throw new CutReply();
  return widgetOption(settings, {
    tooltip: { show: true },
    legend: settings['legend'],
    series: [
      {
        type: 'pie',
        radius: percents(listIn(settings, 'radius')),
        top: percent(settings['top']),
        right: percent(settings['right']),
        bottom: percent(settings['bottom']),
        left: percent(settings['left']),
        clockwise: settings['clockwise'],
        startAngle: settings['startAngle'],
        minShowLabelAngle: settings['minShowLabelAngle'],
        stillShowZeroSum: settings['stillShowZeroSum'],
        data: slices.map((slice, place) =>
          place in values
            ? { ...slice, value: scaledBy(values[place], settings['divisor']) }
            : slice,
        ),
        label: settings['label'],
        labelLine: settings['labelLine'],
        itemStyle: settings['itemStyle'],
      },
    ],
  });
}

/**
 * Shows the value of the settings until the device has told its own. One that is no number is shown as
 * missing, never as a reading.
 */
export function gaugeOption(settings: WidgetSettings, value?: string | number): ChartOption {
  // Empty text is set apart because JavaScript converts it to 0, which would look like a real
  // reading.
  const read = value === '' ? NaN : scaledBy(value, settings['divisor']);
  // No answer yet is not the same as a missing value: with undefined the number of the settings
  // stays and the pointer is shown.
  const isMissing = value !== undefined && isNaN(read);
  // The value belongs to the first item, and further items stay as configured. A new object is
  // built, so the settings keep their own number for the next drawing.
  const items = listIn(settings, 'data').map((item, place) =>
    place === 0 && value !== undefined ? { ...Object(item), value: read } : item,
  );
  const pointer = groupIn(settings, 'pointer');
  // In the option below, the entries for a missing value come after the spread settings, so that
  // they win: the text becomes "-" and the pointer is hidden. Put before the spread, a formatter
  // from the settings would replace the dash.
  const detail = groupIn(settings, 'detail');
  const title = groupIn(settings, 'series_title');
  return widgetOption(settings, {
    series: [
      {
        type: 'gauge',
        min: settings['min'],
        max: settings['max'],
        radius: settings['radius'],
        center: percents(listIn(settings, 'center')),
        splitNumber: Number(settings['splitNumber']) || undefined,
        startAngle: settings['startAngle'],
        endAngle: settings['endAngle'],
        detail: {
          ...detail,
          offsetCenter: percents(listIn(detail, 'offsetCenter')),
          ...(isMissing && { formatter: '-' }),
        },
        data: items,
        axisLine: settings['axisLine'],
        pointer: {
          ...pointer,
          length: percent(pointer['length']),
          ...(isMissing && { show: false }),
        },
        itemStyle: settings['itemStyle'],
        title: { ...title, offsetCenter: percents(listIn(title, 'offsetCenter')) },
        splitLine: settings['splitLine'],
        axisTick: settings['axisTick'],
        axisLabel: settings['axisLabel'],
      },
    ],
  });
}
