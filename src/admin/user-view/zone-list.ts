import { Injectable, inject } from '@angular/core';
import { isErrorReply } from '@core/codec/packed-message';
import { CutReply } from '@core/failure';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

export interface Zone {
  id: string;
  name: string;
}

/** The controller names its zones in a text that marks each one by a sign behind its number. */
const MARK = '号';

export function readZones(text: string): Zone[] {
  return text
    .split(MARK)
    .slice(0, -1)
    .map((before) => before.slice(-1))
    .filter(Boolean)
    .map((id) => ({ id, name: `${id}区` }));
}

@Injectable()
export class ZoneListQueryService {
  private readonly transport = inject(TransportService);

  async queryRooms(device: Device): Promise<Zone[]> {
    const reply = await this.transport.request(device, '042');
    if (isErrorReply(reply)) throw reply;
    if (!reply.trim()) throw new CutReply();
    return readZones(reply);
  }
}
