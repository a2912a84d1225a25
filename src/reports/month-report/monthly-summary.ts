import { Injectable, inject } from '@angular/core';
import { HISTORY_AUTHCODE } from '@settings';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { packMessage, replyBody, unpackFields, unpackRecords } from '@core/codec/packed-message';
import { CutReply } from '@core/failure';
import { Device } from '@core/device';
import { RequestOptions, TransportService } from '@core/transport/transport.service';

/** One day of a zone: temperatures in °C */
export interface MonthlySummaryRecord {
  readonly date: string;
  readonly morning: number;
  readonly afternoon: number;
  readonly evening: number;
  readonly high: number;
  readonly low: number;
  /** The day's light total, in millions */
  readonly light: number;
}

/** A controller answers with so many days at once. */
export const DAYS_PER_REPLY = 5;

const day = {
  month_day: F.month_day,
  morning: F.temprature,
  afternoon: F.temprature,
  evening: F.temprature,
  light: F.light,
  high: F.temprature,
  low: F.temprature,
};

/** Reads what a controller has worked out for each day of a month. */
@Injectable()
export class MonthlySummaryQueryService {
  private readonly transport = inject(TransportService);

  /** The days of a month (`yyyyMM`) that has some, from the given one on. */
  async query(
    device: Device,
    month: string,
    first: number,
    options?: RequestOptions,
  ): Promise<MonthlySummaryRecord[]> {
    const message = packMessage(
      '052',
      [F.usercode, device.usercode],
      [F.authcode, HISTORY_AUTHCODE],
      [F.serial, device.serial],
      [F.date8, `${month}01`],
      [F.size, first],
    );
    const reply = replyBody(await this.transport.request(device, message, options));
    const { values, rest } = unpackFields(reply, { messageCode: F.messageCode, size: F.size });
    if (values.messageCode !== '052') throw new CutReply();
    return unpackRecords(rest, Number(values.size) || 0, day).records.map((record) => ({
      date: month + record.month_day,
      morning: Number(record.morning) / 10,
      afternoon: Number(record.afternoon) / 10,
      evening: Number(record.evening) / 10,
      high: Number(record.high) / 10,
      low: Number(record.low) / 10,
      light: Number(record.light) / 1e6,
    }));
  }
}
