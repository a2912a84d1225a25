import { Injectable, inject } from '@angular/core';
import { replyBody } from '../codec/packed-message';
import { CutReply } from '../failure';
import { Device } from '../device';
import { TransportService } from '../transport/transport.service';

/** Rows stand behind three characters: without these the answer is cut, not empty. */
function headed(reply: string): string {
  const body = replyBody(reply);
  if (body.length < 3) throw new CutReply();
  return body;
}

/** The valves' ids and names, for the irrigation history. */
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

  /** By day (`yyyyMMdd`, type "0") or by month ("1"). */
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
