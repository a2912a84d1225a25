import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '../codec/field-catalog';
import {
  CutReply,
  acceptedReply,
  packMessage,
  replyBody,
  unpackFields,
  unpackRecords,
} from '../codec/packed-message';
import { HouseSession } from '../session/house-session';
import { Device } from '../device';
import { TransportService } from '../transport/transport.service';

export interface Valve {
  board: number;
  index: number;
  /** 1 while it is open. */
  key: number;
  name: string;
}

const valveFields = { board: F.ldata, index: F.ldata, state: F.onebyte0 };

/** Reads the valves of a reply with the names that the machine gave them. */
function readValves(text: string, names: Readonly<Record<string, string>>): Valve[] {
  const { values, rest } = unpackFields(text, { size: F.size });
  return unpackRecords(rest, Number(values.size) || 0, valveFields).records.map((valve) => ({
    board: Number(valve.board),
    index: Number(valve.index),
    key: Number(valve.state),
    name: names[`${valve.board}_${valve.index}`] ?? '未定义',
  }));
}

/** The machine's valves with their state. */
@Injectable()
export class GardenValveQueryService {
  private readonly transport = inject(TransportService);
  private readonly session = inject(HouseSession);

  async send2(machine: Device): Promise<Valve[]> {
    const message = packMessage('404', [F.usercode, machine.usercode]);
    const reply = await this.transport.requestFertilizer(machine, message);
    return readValves(acceptedReply(reply, '404'), this.session.getValvesName(machine));
  }
}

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
