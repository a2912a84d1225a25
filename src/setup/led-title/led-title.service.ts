import { Injectable, inject } from '@angular/core';
import { Device } from '@core/device';
import { CutReply, Refusal } from '@core/failure';
import { TransportService } from '@core/transport/transport.service';

/** "0" shows the title, "1" brings the default title back, "2" shows the title and makes it the default. */
export type LedTitleMode = '0' | '1' | '2';

/** Sets the title on the LED display of a zone. */
@Injectable()
export class LedTitleService {
  private readonly transport = inject(TransportService);

  /** The title goes out as typed. */
  async request(zone: Device, mode: LedTitleMode, title: string): Promise<void> {
    const reply = await this.transport.request(zone, `711#${mode}#${zone.serial}#${title}`);
    const items = reply.split('^');
    const code = items[1] ?? reply;
    if (code.length < 2) throw new CutReply();
    if (items[1] !== '00') throw new Refusal(code, items.join(','));
  }
}
