import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '../codec/field-catalog';
import {
  packMessage,
  replyBody,
  responseCodeOf,
  unpackFields,
  unpackRecords,
} from '../codec/packed-message';
import { HouseSession } from '../session/house-session';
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
function readValves(body: string, names: Readonly<Record<string, string>>): Valve[] {
  const { values, rest } = unpackFields(body, {
    messageCode: F.messageCode,
    responseCode: F.responseCode,
    size: F.size,
  });
  if (values.responseCode !== '00') throw `数据查询失败,code=${values.responseCode}`;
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

  async send2(series: string, usercode: string): Promise<Valve[]> {
    const message = packMessage('404', [F.usercode, usercode]);
    const reply = await this.transport.requestFertilizer(message, { series });
    return readValves(replyBody(reply), this.session.getValvesName(series));
  }
}

/** The valves' ids and names, for the irrigation history. */
@Injectable()
export class ValveListQueryService {
  private readonly transport = inject(TransportService);

  async send(series: string): Promise<string> {
    return replyBody(await this.transport.requestFertilizer('459', { series }));
  }
}

@Injectable()
export class ValveHistoryQueryService {
  private readonly transport = inject(TransportService);

  /** By day (`yyyyMMdd`, type "0") or by month ("1"). */
  async send(
    series: string,
    usercode: string,
    start: string,
    end: string,
    type: '0' | '1',
    valves: string,
  ): Promise<string> {
    const message = `460^${[usercode, start, end, type, valves].join('^')}`;
    return replyBody(await this.transport.requestFertilizer(message, { series }));
  }
}

export interface MachineUser {
  usercode: string;
  password: string;
  name: string;
  type: string;
  roomid: string;
}

/** Adds ("0"), changes ("1") and deletes ("2") users of a machine. */
@Injectable()
export class MachineUserUpdateService {
  private readonly transport = inject(TransportService);

  /** Resolves with the response code: "00" done, "al" no such user, "it" no right. */
  async updateUser(
    series: string,
    operator: string,
    option: '0' | '1' | '2',
    user: MachineUser,
  ): Promise<string> {
    const message = packMessage(
      '043',
      [F.option, option],
      [F.usercode, user.usercode],
      [F.userpsswd, user.password],
      [F._name, user.name],
      [F.type, user.type],
      [F.roomid, user.roomid],
      [F.usercode, operator],
    );
    const reply = await this.transport.requestFertilizer(message, { series });
    return responseCodeOf(replyBody(reply));
  }
}
