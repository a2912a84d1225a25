import {
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import type { EChartsCoreOption, EChartsType } from 'echarts/core';
import { TextSection, currentLanguage, textsOf } from '../i18n/language';

const texts = {
  notLoaded: ['图表未能加载', 'The chart could not be loaded'],
} as const satisfies TextSection;

export type ChartOption = EChartsCoreOption;

const COMMON_FONT = 16;

/** Width that the tools take up in the line that they share with the title */
const TOOLS_WIDTH = 200;

/** Colours that stand out from a dark ground, and from each other. */
const ON_DARK = [
  ...['#4992ff', '#7cffb2', '#fddd60', '#ff6e76', '#58d9f9'],
  ...['#ff8a45', '#dd79ff', '#05c091', '#c9d1e8', '#a97bff'],
];

/**
 * A chart that fills its element and follows its size. The option is the chart library's own. Tooltips
 * are always drawn as plain text: names in them come from devices. A line break in them is "\n".
 */
@Component({
  selector: 'app-chart',
  template: '{{ failure() }}',
  host: { '[attr.role]': "failure() ? 'alert' : 'img'", '[attr.aria-label]': 'label()' },
  styles: `
    :host {
      display: block;
      min-width: 0;
      min-height: 0;
      overflow: hidden;
      color: var(--app-trouble);
    }
  `,
})
export class ChartComponent {
  readonly option = input.required<ChartOption | undefined>();
  /** What the chart shows, for screen readers. */
  readonly label = input.required<string>();
  readonly theme = input<'dark'>();
  /**
   * Whether a new option keeps what the user has done with the chart: its zoom, also during a drag, and the
   * lines hidden by the legend. The series are always those of the new option.
   */
  readonly merge = input(false);

  /** Emits the visible part of the chart, in percent of its whole range, when the user has zoomed or moved it. */
  readonly zoomed = output<readonly [start: number, end: number]>();
  /** Emits "line" or "bar" when the user has the series drawn in that way. */
  readonly redrawn = output<string>();
  /** Emits the names of all hidden lines when the user has hidden a line by the legend, or shown it again. */
  readonly hid = output<readonly string[]>();
  /** Emits when the user has gone back to the first drawing. */
  readonly restored = output();

  private readonly chart = signal<EChartsType | undefined>(undefined);
  protected readonly failure = signal('');

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const destroyed = inject(DestroyRef);

    const load = async () => {
      const parts = await import('./chart-parts').catch(() => undefined);
      if (destroyed.destroyed || this.chart()) return;
      this.failure.set(parts ? '' : textsOf(texts).notLoaded);
      if (!parts) return;
      // An element that is not shown yet has no size; the chart gets it when it appears.
      const locale = currentLanguage().toUpperCase();
      const chart = parts.init(element, this.theme(), { width: 'auto', height: 'auto', locale });
      this.listen(chart);
      const sized = new ResizeObserver(() => {
        if (element.clientWidth > 0 && element.clientHeight > 0) chart.resize();
      });
      sized.observe(element);
      destroyed.onDestroy(() => {
        sized.disconnect();
        chart.dispose();
      });
      this.chart.set(chart);
    };

    afterRenderEffect(() => {
      const chart = this.chart();
      const option = this.option();
      if (!chart) {
        // A library that could not be loaded is asked for again with the next option.
        void load();
        return;
      }
      if (!option) {
        chart.clear();
        return;
      }
      // Options give their font sizes for a screen with type of common size; on a wall display all type is
      // larger.
      const scale = parseFloat(getComputedStyle(element).fontSize) / COMMON_FONT;
      const shown = scaled(withPlainTooltip(option), scale) as ChartOption;
      if (this.theme() === 'dark') shown['color'] ??= ON_DARK;
      if (shown['toolbox']) shown['title'] = shortened(shown['title'], element.clientWidth);
      chart.setOption(shown, this.merge() ? { replaceMerge: 'series' } : { notMerge: true });
    });
  }

  private listen(chart: EChartsType): void {
    chart.on('datazoom', (event) => {
      // A zoom by wheel or fingers reports all zooms in one batch, a zoom by the slider only its own.
      const { batch, ...slider } = event as Zoomed & { batch?: Zoomed[] };
      const { start, end } = batch?.[0] ?? slider;
      this.zoomed.emit([start, end]);
    });
    chart.on('magictypechanged', (event) => {
      this.redrawn.emit((event as { currentType: string }).currentType);
    });
    chart.on('legendselectchanged', (event) => {
      const { selected } = event as { selected: Record<string, boolean> };
      this.hid.emit(Object.keys(selected).filter((name) => !selected[name]));
    });
    chart.on('restore', () => this.restored.emit());
  }
}

interface Zoomed {
  readonly start: number;
  readonly end: number;
}

/** Returns the title, cut off where the tools begin. */
function shortened(title: unknown, chartWidth: number): unknown {
  if (typeof title !== 'object' || chartWidth <= TOOLS_WIDTH) return title;
  const { textStyle } = title as { textStyle?: object };
  const width = chartWidth - TOOLS_WIDTH;
  return { ...title, textStyle: { ...textStyle, width, overflow: 'truncate' } };
}

/** The option with all its font sizes multiplied. */
function scaled(part: unknown, factor: number): unknown {
  if (factor === 1 || typeof part !== 'object' || part === null) return part;
  if (Array.isArray(part)) return part.map((item) => scaled(item, factor));
  const members = Object.entries(part).map(([key, value]) => {
    // Data can be long, and has no font sizes in it.
    if (key === 'data') return [key, value];
    return [key, key === 'fontSize' ? value * factor : scaled(value, factor)];
  });
  return Object.fromEntries(members);
}

function withPlainTooltip(option: ChartOption): ChartOption {
  const tooltip = option['tooltip'];
  if (typeof tooltip !== 'object') return { ...option };
  return { ...option, tooltip: { confine: true, ...tooltip, renderMode: 'richText' } };
}
