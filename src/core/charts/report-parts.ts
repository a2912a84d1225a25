/** What reports have in common, in the chart library's own options. */

export const REPORT_TITLE = { left: 8, top: 4, textStyle: { fontSize: 16 } };

export function reportToolbox(dataView: object = {}) {
  return {
    top: 4,
    right: 8,
    feature: {
      dataView: { readOnly: true, ...dataView },
      magicType: { type: ['line', 'bar'] },
      restore: {},
      saveAsImage: {},
    },
  };
}

/** Beside the chart, for whoever has no wheel and no second finger free */
export const ZOOM_SLIDER = { type: 'slider', backgroundColor: 'rgba(0, 255, 0, 0.3)' };
