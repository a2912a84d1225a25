/*
 * Embeds a sensor curve as a line chart. The page supplies how to ask and how to draw, while
 * ChartWidgetComponent reads the settings from the address and calls both. The message service is
 * provided here, for this page alone.
 */
import { Component, inject } from '@angular/core';
import { readSensorCurve } from '@core/services/sensor-curve';
import { TransportService } from '@core/transport/transport.service';
import { EmbeddedMessageService } from '../embedded-message';
import { ChartWidgetComponent } from './chart-widget.component';
import { lineOption } from './widget-options';
import { WidgetSettings } from './widget-settings';

/** A curve that a device has recorded, for other pages to embed. */
@Component({
  selector: 'app-line-chart',
  imports: [ChartWidgetComponent],
  providers: [TransportService, EmbeddedMessageService],
  template: `<app-chart-widget [ask]="ask" [draw]="draw" />`,
})
export class LineChartPage {
  private readonly messages = inject(EmbeddedMessageService);

  protected readonly ask = (settings: WidgetSettings) =>
    this.messages.query(settings, readSensorCurve);
  /**
   * Gives no option without a curve, so the frame stays empty until the first good answer.
   */
  protected readonly draw = lineOption;
}
