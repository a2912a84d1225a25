import { Injectable, inject } from '@angular/core';
import { replyBody } from '../codec/packed-message';
import { CutReply } from '../failure';
import { Device } from '../device';
import { TransportService } from '../transport/transport.service';

/**
 * Returns the reply without its lead character. The rows stand behind three more characters: a reply that lacks
 * even these is cut, not empty.
 */
function headed(reply: string): string {
  const body = replyBody(reply);
  if (body.length < 3) throw new CutReply();
  return body;
}

/** Reads the valves' ids and names, for the irrigation history. */
@Injectable()
export class ValveListQueryService {
  private readonly transport = inject(TransportService);

  async send(machine: Device): Promise<string> {
    return headed(await this.transport.requestFertilizer(machine, '459'));
  }
}

@Injectable()
export class ValveHistoryQueryService {
  private readonly transport = inject(TransportService);

  /** Type "0" asks for the history by day, with `start` and `end` as `yyyyMMdd`; type "1" asks for it by month. */
  async send(
    machine: Device,
    start: string,
    end: string,
    type: '0' | '1',
    valves: string,
  ): Promise<string> {
    const message = `460^${[machine.usercode, start, end, type, valves].join('^')}`;
    return headed(await this.transport.requestFertilizer(machine, message));
  }
}
