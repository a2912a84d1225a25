import { Injectable, inject } from '@angular/core';
import { readServer } from '@core/session/last-device';
import { TransportService } from '@core/transport/transport.service';
import { WidgetSettings, textsIn } from './widgets/widget-settings';

/**
 * What a chart may ask: the day of a sensor, the one answer that it can draw. Anyone can make an address
 * with a message in it, and following a link must not move a greenhouse.
 */
const CHARTED = ['315'];

/** Asks a device of which the address of a page gives hardly more than the series. */
@Injectable()
export class EmbeddedMessageService {
  private readonly transport = inject(TransportService);

  /** The message that a widget's settings give; undefined when they lack something. */
  async query<T>(settings: WidgetSettings, read: (reply: string) => T): Promise<T | undefined> {
    const texts = textsIn(settings, 'msg', 'series', 'ip');
    if (!texts) return undefined;
    const message = texts.msg.trim();
    if (!CHARTED.includes(message.slice(0, 3))) throw '图表只能查询数据';
    const reply = await this.send(texts.series, message);
    return reply === undefined ? undefined : read(reply);
  }

  /**
   * The first character of a series tells the kind of device and so the channel. Devices of other kinds
   * are sent nothing.
   */
  async send(series: string, message: string): Promise<string | undefined> {
    const peer = { way: readServer(), series: series.trim() };
    if (series.startsWith('1')) return this.transport.request(peer, message);
    if (series.startsWith('2')) return this.transport.requestFertilizer(peer, message);
    return undefined;
  }
}
