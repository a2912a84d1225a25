import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '../codec/field-catalog';
import {
  acceptedReply,
  fileOf,
  packMessage,
  replyBody,
  unpackFields,
} from '../codec/packed-message';
import { CutReply, Refusal } from '../failure';
import { Device } from '../device';
import { TransportService } from '../transport/transport.service';

/** Commands and queries that configuration pages send apart from the upload of the configuration file. */

interface WaterJob {
  /** Which job of the day it is. */
  number: string;
  /** `HH:mm:ss` */
  start: string;
  end: string;
}

/** The day's job, or the days (`yyyyMMdd`) on which the valve has one. */
export type WaterJobReply = { job: WaterJob } | { days: string[] };

function readWaterJob(text: string): WaterJobReply {
  const [first = '', second = '', third = ''] = text.split('^');
  // A start without its minutes was cut short, and would be taken for another time.
  const start = /\.start=(\d\d:\d\d.*)/.exec(third)?.[1];
  if (start) {
    const end = first.split('.end=')[1] ?? '';
    return { job: { number: second.split('.size=')[1] ?? '1', start, end } };
  }
  // When only part of a job has arrived, the valve must not be taken for one without jobs.
  if (!/^(\d{8})*$/.test(text)) throw new CutReply();
  return { days: text.match(/\d{8}/g) ?? [] };
}

@Injectable()
export class WaterJobQueryService {
  private readonly transport = inject(TransportService);

  async query(device: Device, valve: string, day: string): Promise<WaterJobReply> {
    const message = packMessage(
      '013',
      [F.serial, device.serial],
      [F.water_code, valve],
      [F.date8, day],
    );
    const reply = await this.transport.request(device, message);
    const body = replyBody(reply);
    if (!body.startsWith('013')) throw new CutReply();
    return readWaterJob(fileOf(body.slice(3)));
  }
}

/** What a job message does with the jobs of a valve. */
const WATER_JOB_OPERATION = {
  add: '1',
  delete: '2',
  postpone: '3',
  copy: '4',
  clearLater: '5',
} as const;

export type WaterJobOperation = keyof typeof WATER_JOB_OPERATION;

@Injectable()
export class WaterJobUpdateService {
  private readonly transport = inject(TransportService);

  /** `period`, in days, and `copies` only matter for the operation 'copy'. */
  async update(
    device: Device,
    valve: string,
    day: string,
    job: ReadonlyMap<string, string>,
    operation: WaterJobOperation,
    period = '0',
    copies = '0',
  ): Promise<void> {
    const text = [...job]
      .filter(([key]) => key !== 'job.days')
      .map(([key, value]) => `${key}=${value}`)
      .join('^');
    const message = packMessage(
      '014',
      [F.serial, device.serial],
      [F.water_code, valve],
      [F.date8, day],
      [F.lllldata, text],
      [F.type, WATER_JOB_OPERATION[operation]],
      [F.period, period],
      [F.copyTimes, copies],
    );
    acceptedReply(await this.transport.request(device, message), '014', F.lllldata);
  }
}

/** Stops or resets a condition task. */
@Injectable()
export class TaskControlService {
  private readonly transport = inject(TransportService);

  /** `task` is the task's place in the configuration that the controller has. */
  async update(device: Device, task: number, action: 'stop' | 'reset'): Promise<void> {
    const message = packMessage(
      '017',
      [F.serial, device.serial],
      [F.taskid, task],
      [F.option, action === 'stop' ? '1' : '0'],
    );
    acceptedReply(await this.transport.request(device, message), '017', F.lllldata);
  }
}

/** Reads today's light sum in micromoles. The controller has one sensor for all zones, so it is asked for zone 1. */
@Injectable()
export class LightSumQueryService {
  private readonly transport = inject(TransportService);

  async select_umol(device: Device, option = '1'): Promise<string> {
    const message = packMessage('050', [F.serial, '1'], [F.option, option]);
    const reply = await this.transport.request(device, message);
    const { values, isWhole } = unpackFields(acceptedReply(reply, '050'), { sum: F.sum_umol });
    if (!isWhole || !/^[\d.]*$/.test(values.sum)) throw new CutReply();
    return values.sum;
  }
}

interface AirConditioner {
  address: string;
  /** Its control number in the configuration. */
  control: string;
  temperature: string;
  wind: string;
}

@Injectable()
export class AirConditionerCommandService {
  private readonly transport = inject(TransportService);

  async send(device: Device, start: boolean, conditioner: AirConditioner): Promise<void> {
    const message = packMessage(
      '307',
      [F.control_type, start ? '1' : '0'],
      [F.ldata, conditioner.address],
      [F.serial, conditioner.control],
      [F.temprature, conditioner.temperature],
      [F.wind_speed, conditioner.wind],
    );
    acceptedReply(await this.transport.request(device, message), '307');
  }
}

/** State of one infrared controller, in its own codes. */
export interface IrAcStatus {
  address: string;
  /** 0 automatic, 1 on by hand, 2 off by hand */
  status: string;
  /** 0 automatic, 1 cooling, 2 heating, 3 drying, 4 fan */
  mode: string;
  temperature: string;
  /** 0 automatic, 1 low, 2 medium, 3 high */
  wind: string;
  power: string;
  /** Undefined without a fault; empty for a fault that the controller reports without words. */
  fault: string | undefined;
}

function readIrAcStatus(body: string): IrAcStatus[] {
  const [, code = '', ...items] = body.split('#');
  const states = items.map((item) => item.split(',')).filter((values) => values.length > 1);
  if (states.length === 0) accept(code, items[0]);
  // Behind the last "#" there is either nothing or a whole state: a cut one could end in half a temperature.
  const last = items.at(-1);
  if (states.length === 0 || (last && last.split(',').length < 6)) throw new CutReply();
  return states.map((values) => {
    const [address = '', status = '', mode = '', temperature = ''] = values;
    const [wind = '', power = '', flag = '', text = ''] = values.slice(4);
    const fault = flag === '' || flag === '0' ? undefined : text;
    return { address, status, mode, temperature, wind, power, fault };
  });
}

function accept(code: string, reason?: string): void {
  if (code.length < 2) throw new CutReply();
  if (code !== '00') throw new Refusal(code, reason);
}

@Injectable()
export class IrAcStatusQueryService {
  private readonly transport = inject(TransportService);

  async queryDevStatus(device: Device, addresses: readonly string[]): Promise<IrAcStatus[]> {
    const message = `318#${addresses.map((address) => `${address}#`).join('')}`;
    return readIrAcStatus(replyBody(await this.transport.request(device, message)));
  }
}

@Injectable()
export class IrAcCommandService {
  private readonly transport = inject(TransportService);

  /** Commands: "0" automatic, "1" on, "2" off. */
  async command(
    device: Device,
    address: string,
    command: '0' | '1' | '2',
    mode = '0',
    temperature = '0',
    wind = '0',
  ): Promise<void> {
    const message = `319#${[address, command, mode, temperature, wind].join('#')}#`;
    const body = replyBody(await this.transport.request(device, message));
    const [, code = '', reason] = body.split('#');
    accept(code, reason);
  }
}
