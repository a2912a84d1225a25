/*
 * Embeds a sensor curve as a bar chart. The page only supplies two functions: ask, which sends the
 * message of the settings and reads the reply, and draw, which builds the option.
 * ChartWidgetComponent decides when each is called.
 */
import { Component, inject } from '@angular/core';
import { readSensorCurve } from '@core/services/sensor-curve';
import { TransportService } from '@core/transport/transport.service';
import { EmbeddedMessageService } from '../embedded-message';
import { ChartWidgetComponent } from './chart-widget.component';
import { columnOption } from './widget-options';
import { WidgetSettings } from './widget-settings';

/** The same as bars. */
@Component({
  selector: 'app-column-chart',
  imports: [ChartWidgetComponent],
  providers: [TransportService, EmbeddedMessageService],
  template: `<app-chart-widget [ask]="ask" [draw]="draw" />`,
})
export class ColumnChartPage {
  private readonly messages = inject(EmbeddedMessageService);

  /**
   * An arrow function, because the template hands over the function itself and this must still be
   * the page when the widget calls it.
   */
  protected readonly ask = (settings: WidgetSettings) =>
    this.messages.query(settings, readSensorCurve);
  protected readonly draw = columnOption;
}
