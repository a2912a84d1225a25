import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { isErrorReply, packMessage } from '@core/codec/packed-message';
import { CutReply, Refusal } from '@core/failure';
import { Peer } from '@core/device';
import { fromScaled } from '@core/numbers';
import { TransportService } from '@core/transport/transport.service';
import { HeatingTank } from './heating-file';

/** One tank of mixed solution with its recipe. */
interface RecyclerGroup {
  name: string;
  serial: string;
  ec: string;
  ph: string;
  /** °C */
  temperature: string;
  /** Levels in metres */
  returnLevel: string;
  tankLevel: string;
  lastJob: string;
  state: string;
  isWorking: boolean;
  tank: HeatingTank;
}

export interface RecyclerStatus {
  state: string;
  /** Place of the group that the recycler works for, from 0. */
  workingGroup: string;
  /** What the recycler mixes now. */
  target: { waterPercent: string; ec: string; ph: string; shares: readonly string[] };
  notice: string;
  skipsToday: boolean;
  waterTank: HeatingTank;
  groups: readonly RecyclerGroup[];
}

const LEAST_ITEMS = 18;
const LEAST_GROUP_ITEMS = 12;

/** Reads the recycler's answer; a refusal is thrown. */
export function readRecyclerStatus(reply: string): RecyclerStatus {
  const [status = '', groups = ''] = reply.split('|');
  const items = status.split('#');
  const item = (index: number) => items[index] ?? '';
  if (item(1) !== '00') throw new Refusal(item(1));
  // Machines without heaters end their lists earlier.
  const heater = items.length > 18 ? items.slice(18) : [];
  // A machine may announce more groups than it lists. That is no error: its recycler can still be stopped.
  const rows = (groups === '' ? [] : groups.split('^')).slice(0, Number(item(13)) || 0);
  const isWhole = (row: string) => row.split('#').length >= LEAST_GROUP_ITEMS;
  if (items.length < LEAST_ITEMS || !rows.every(isWhole)) throw new CutReply();
  return {
    state: item(14),
    workingGroup: item(2),
    target: {
      waterPercent: item(3),
      ec: fromScaled(item(4), 1000),
      ph: fromScaled(item(5), 10),
      shares: items.slice(6, 12).map((share) => fromScaled(share, 100) || '0'),
    },
    notice: item(16),
    skipsToday: (Number(item(17)) || 0) !== 0,
    waterTank: {
      height: item(15),
      wattage: heater[0] ?? '0',
      temperature: heater[1] ?? '0',
      diameter: heater[2] ?? '0',
    },
    groups: rows.map((group, place) => readGroup(group, String(place) === item(2))),
  };
}

function readGroup(text: string, isWorking: boolean): RecyclerGroup {
  const items = text.split('#');
  const item = (index: number) => items[index] ?? '';
  return {
    name: item(0),
    serial: item(6),
    ec: fromScaled(item(1), 1000),
    ph: fromScaled(item(2), 10),
    temperature: fromScaled(item(3), 10),
    returnLevel: metres(item(4)),
    tankLevel: metres(item(5)),
    lastJob: item(7),
    state: item(14),
    isWorking,
    tank: {
      height: item(5),
      wattage: items[13] ?? '0',
      temperature: item(3),
      diameter: items[12] ?? '0',
    },
  };
}

/** Converts millimetres to metres with two decimals. */
export function metres(millimetres: string): string {
  const value = fromScaled(millimetres, 1000);
  return value && Number(value).toFixed(2);
}

/** The tanks that the machine can heat: pure water first, then those of the groups. */
export function heatingTanks({ waterTank, groups }: RecyclerStatus): HeatingTank[] {
  return [waterTank, ...groups.map((group) => group.tank)];
}

@Injectable()
export class RecyclerStatusQueryService {
  private readonly transport = inject(TransportService);

  async send(machine: Peer): Promise<RecyclerStatus> {
    const message = packMessage('416', [F.usercode, 'admin']);
    const reply = await this.transport.requestFertilizer(machine, message);
    if (isErrorReply(reply)) throw reply;
    return readRecyclerStatus(reply);
  }
}
