/*
 * Shows one live value as a gauge. The settings name a device and the key of a value; the first
 * character of the series decides whether the zone query or the memory query is asked. Both ways
 * end in a text for gaugeOption, or in undefined, which leaves the chart as it is.
 */
import { Component, inject } from '@angular/core';
import { replyBody } from '@core/codec/packed-message';
import { Device, deviceOf } from '@core/device';
import { MemoryQueryService } from '@core/services/machine-files';
import { SerialDetailQueryService } from '@core/services/zone-queries';
import { readServer } from '@core/session/last-device';
import { TransportService } from '@core/transport/transport.service';
import { ChartWidgetComponent } from './chart-widget.component';
import { gaugeOption } from './widget-options';
import { WidgetSettings, listIn, textsIn } from './widget-settings';
import { zoneValues } from './zone-values';

/** One live value of a greenhouse zone or of a fertigation machine, for other pages to embed. */
@Component({
  selector: 'app-instrument-chart',
  imports: [ChartWidgetComponent],
  providers: [TransportService, SerialDetailQueryService, MemoryQueryService],
  template: `<app-chart-widget [ask]="ask" [draw]="draw" />`,
})
export class InstrumentChartPage {
  private readonly zones = inject(SerialDetailQueryService);
  private readonly memory = inject(MemoryQueryService);

  protected readonly draw = gaugeOption;

  protected readonly ask = async (settings: WidgetSettings): Promise<string | undefined> => {
    const texts = textsIn(settings, 'series', 'address', 'usercode');
    // Without all three texts no device can be named, so nothing is asked.
    if (!texts) return undefined;
    const [series, address, usercode] = [texts.series, texts.address, texts.usercode].map((text) =>
      text.trim(),
    ) as [string, string, string];
    const serial = String(settings['serial'] ?? '');
    const way = readServer();
    const device = { ...deviceOf({ series, address, usercode, serial }), way };
    // Just the first entry of the list is used, since the gauge shows one value. An empty list
    // gives an empty key.
    const key = String(listIn(settings, 'value')[0] ?? '');
    if (series.startsWith('1')) return this.zoneValue(device, key);
    // A key that the answer lacks becomes "--", which is no number, so the gauge shows it as
    // missing instead of keeping an old reading.
    if (series.startsWith('2')) return (await this.memory.query(device, [key])).get(key) ?? MISSING;
    return undefined;
  };

  private async zoneValue(zone: Device, key: string): Promise<string | undefined> {
    const reply = await this.zones.inquiry(zone);
    // Starts as the raw reply, so that when replyBody throws, the check below still has the whole
    // text to report.
    let body = reply;
    try {
      body = replyBody(reply);
    } catch {
      // An error reply is shown whole.
    }
    // A body that does not begin with 00 is thrown with its text, which the widget shows as a
    // toast.
    if (!body.startsWith('00')) throw `查询错误:\n${body}`;
    const values = zoneValues(body);
    // No values at all pass on as undefined and change nothing; values without this key give "--".
    return values && (values.get(key) ?? MISSING);
  }
}

/** What a device does not tell is shown as no number. */
const MISSING = '--';
