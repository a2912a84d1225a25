import {
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { ChartComponent, ChartOption } from '@core/charts/chart.component';
import { Latest } from '@core/polling';
import { authcodes } from '@core/transport/authcodes';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { pageQuery } from '../page-query';
import { WidgetSettings, groupIn, readSettings } from './widget-settings';

/**
 * One chart and nothing else, for frames in other pages. All that it needs stands in its address: each new
 * one asks the device once, and the chart stays as it is until a good answer comes.
 */
@Component({
  selector: 'app-chart-widget',
  imports: [ChartComponent],
  template: `
    <app-chart
      [option]="option()"
      [label]="label()"
      theme="dark"
      [style.width]="width()"
      [style.height]="height()"
    />
  `,
  styles: `
    :host {
      position: absolute;
      inset: 0;
      overflow: hidden;
    }
    /* The embedding page has chosen the size of the type. */
    app-chart {
      font-size: 16px;
    }
  `,
})
export class ChartWidgetComponent<T> {
  private readonly message = inject(AlertToastPresenter);

  /** Gives nothing when the settings name no device or no message. */
  readonly ask = input.required<(settings: WidgetSettings) => Promise<T | undefined>>();
  /** Is called before any answer, too. */
  readonly draw =
    input.required<(settings: WidgetSettings, answer?: T) => ChartOption | undefined>();

  private readonly query = pageQuery();
  protected readonly width = computed(() => pixels(this.query().get('width')));
  protected readonly height = computed(() => pixels(this.query().get('height')));
  protected readonly option = signal<ChartOption | undefined>(undefined);
  private readonly settings = computed(() => readSettings(this.query().get('data')));
  protected readonly label = computed(() => {
    const { text } = groupIn(this.settings() ?? {}, 'title');
    return typeof text === 'string' && text ? text : '图表';
  });

  private readonly latest = new Latest();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.latest.cancel());
    effect(() => {
      const code = this.query().get('authcode');
      if (code) authcodes.greenhouse.set(code);
      const settings = this.settings();
      untracked(() => void this.show(settings));
    });
  }

  private async show(settings?: WidgetSettings): Promise<void> {
    const isCurrent = this.latest.next();
    if (!settings) return;
    if (!this.option()) this.option.set(this.draw()(settings));
    try {
      const answer = await this.ask()(settings);
      if (answer !== undefined && isCurrent()) this.option.set(this.draw()(settings, answer));
    } catch (failure) {
      if (isCurrent()) void this.message.toast(failure);
    }
  }
}

/** Without a size the chart fills its frame. */
function pixels(size: string | null): string {
  return Number(size) > 0 ? `${Number(size)}px` : '100%';
}
