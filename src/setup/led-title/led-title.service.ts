import { Injectable, inject } from '@angular/core';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

/** "0" shows the title, "1" brings the default title back, "2" shows the title and makes it the default. */
export type LedTitleMode = '0' | '1' | '2';

/** Sets the title on the LED display of a zone. */
@Injectable()
export class LedTitleService {
  private readonly transport = inject(TransportService);

  /** The controller's answer, whatever it is. The title goes out as typed. */
  request(zone: Device, mode: LedTitleMode, title: string): Promise<string> {
    return this.transport.request(zone, `711#${mode}#${zone.serial}#${title}`);
  }
}

export function isTitleAccepted(reply: string): boolean {
  return reply.split('^')[1] === '00';
}
