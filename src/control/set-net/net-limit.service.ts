import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { ReplyValues, packMessage, replyBody, unpackFields } from '@core/codec/packed-message';
import { DeviceQuery } from '@core/session/device-query';
import { TransportService } from '@core/transport/transport.service';
import { COMMAND_TIMEOUT_MS } from '../command-timeout';

const reply = {
  messageCode: F.messageCode,
  netStatus: F.netStatus,
  netErrorCode: F.netErrorCode,
  netMinStep: F.netMinStep,
  /** Seconds for the whole way forward. */
  netMaxStep: F.netMaxStep,
  netCurStep: F.netCurStep,
  netPercent: F.netPercent,
  netAvgDura: F.netAvgDura,
  netTtlStep: F.netTtlStep,
  type: F.type,
  /** Seconds for the whole way back. */
  maxtime: F.ldata,
};

export type MotorState = ReplyValues<typeof reply>;

const OPTION = { read: '0', markStart: '5', markEnd: '6', setTimes: '7' } as const;

/** Reads and calibrates one curtain motor. */
@Injectable()
export class NetLimitService {
  private readonly transport = inject(TransportService);
  /** Once set, the run times go along with every later message. */
  private times: readonly [forward: string, back: string] = ['', ''];

  query(
    zone: DeviceQuery,
    option: 'read' | 'markStart' | 'markEnd',
    motor: string,
  ): Promise<MotorState> {
    return this.send(zone, OPTION[option], motor);
  }

  /** Seconds that the motor takes for its whole way forward and back. */
  update(zone: DeviceQuery, motor: string, forward: string, back: string): Promise<MotorState> {
    this.times = [forward, back];
    return this.send(zone, OPTION.setTimes, motor);
  }

  private async send(
    { series, serial }: DeviceQuery,
    option: string,
    motor: string,
  ): Promise<MotorState> {
    const message = packMessage(
      '016',
      [F.serial, serial],
      [F.option, option],
      [F.type, motor],
      [F.ldata, this.times[0]],
      [F.ldata, this.times[1]],
    );
    const options = { series, timeoutMs: COMMAND_TIMEOUT_MS };
    return unpackFields(replyBody(await this.transport.request(message, options)), reply).values;
  }
}
