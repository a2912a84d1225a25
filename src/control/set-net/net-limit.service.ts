import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { ReplyValues, packMessage, replyBody, unpackFields } from '@core/codec/packed-message';
import { CutReply } from '@core/failure';
import { Device, isSameDevice } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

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
  /** Once set, the run times go along with every later message for the same motor. */
  private set?: { zone: Device; motor: string; times: readonly [forward: string, back: string] };

  query(
    zone: Device,
    option: 'read' | 'markStart' | 'markEnd',
    motor: string,
  ): Promise<MotorState> {
    return this.send(zone, OPTION[option], motor);
  }

  /** Seconds that the motor takes for its whole way forward and back. */
  update(zone: Device, motor: string, forward: string, back: string): Promise<MotorState> {
    this.set = { zone, motor, times: [forward, back] };
    return this.send(zone, OPTION.setTimes, motor);
  }

  private async send(zone: Device, option: string, motor: string): Promise<MotorState> {
    const { set } = this;
    const isForSame = set && isSameDevice(set.zone, zone) && set.motor === motor;
    const [forward, back] = isForSame ? set.times : ['', ''];
    const message = packMessage(
      '016',
      [F.serial, zone.serial],
      [F.option, option],
      [F.type, motor],
      [F.ldata, forward],
      [F.ldata, back],
    );
    const { values } = unpackFields(replyBody(await this.transport.request(zone, message)), reply);
    // Anything else says nothing of the motor.
    if (values.messageCode !== '016' || values.netStatus === '') throw new CutReply();
    return values;
  }
}
