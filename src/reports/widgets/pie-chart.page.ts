/*
 * Embeds a pie chart whose shares come from a device. The reply is unpacked and parsed as JSON,
 * then pieOption lays its values over the slices of the settings.
 */
import { Component, inject } from '@angular/core';
import { readJson, replyBody } from '@core/codec/packed-message';
import { TransportService } from '@core/transport/transport.service';
import { EmbeddedMessageService } from '../embedded-message';
import { ChartWidgetComponent } from './chart-widget.component';
import { pieOption } from './widget-options';
import { WidgetSettings } from './widget-settings';

/** Shares that a device gives, for other pages to embed. */
@Component({
  selector: 'app-pie-chart',
  imports: [ChartWidgetComponent],
  providers: [TransportService, EmbeddedMessageService],
  template: `<app-chart-widget [ask]="ask" [draw]="draw" />`,
})
export class PieChartPage {
  private readonly messages = inject(EmbeddedMessageService);

  /**
   * What is parsed has to be an object keyed by the places of the slices, such as "0" and "1";
   * pieOption checks the places.
   */
  protected readonly ask = (settings: WidgetSettings) =>
    this.messages.query(settings, (reply) => readJson(replyBody(reply)));
  protected readonly draw = pieOption;
}
