/** What reports have in common, in the chart library's own options. */

export const REPORT_TITLE = { left: 8, top: 4, textStyle: { fontSize: 16 } };

const PIN = 'path://M12 22C12 22 5 14 5 9A7 7 0 0 1 19 9C19 14 12 22 12 22Z';

/** `mark` is for charts that mark their extremes on demand. */
export function reportToolbox(dataView: object = {}, mark?: () => void) {
  return {
    top: 4,
    right: 8,
    feature: {
      ...(mark && { myMark: { title: '标记', icon: PIN, onclick: mark } }),
      dataView: { readOnly: true, ...dataView },
      magicType: { type: ['line', 'bar'] },
      restore: {},
      saveAsImage: {},
    },
  };
}

/** The highest and the lowest reading of a line */
export const EXTREMES = { data: [{ type: 'max' }, { type: 'min' }] };

/** A slider beside the chart, for users who have no wheel and no second finger free */
export const ZOOM_SLIDER = { type: 'slider', backgroundColor: 'rgba(0, 255, 0, 0.3)' };
