/*
 * Asks controllers for zone data and returns the replies as records or as raw text. Each service
 * packs a three-digit message code and the user code, with further fields where needed, and sends
 * them through `TransportService`. A day's history comes in two blocks, indoor values and then
 * outdoor ones, which are joined by position. The summary is split at its separators instead of
 * being unpacked by field definitions. History records hold scaled numbers, while summaries keep
 * the controller's texts.
 */
import { Injectable, inject } from '@angular/core';
import { HISTORY_AUTHCODE } from '@settings';
import { FieldCatalog as F } from '../codec/field-catalog';
import {
  ReplyValues,
  acceptedReply,
  packMessage,
  replyBody,
  unpackFields,
  unpackRecords,
} from '../codec/packed-message';
import { Device } from '../device';
import { RequestOptions, TransportService } from '../transport/transport.service';

/** One moment of a zone's day. Values that the reply does not hold are undefined. */
export interface HistoryRecord {
  hour: string;
  minu: string;
  temperature: number;
  wet: number;
  lux: string;
  gnd1_temp: number;
  gnd1_wet: number;
  gnd1_ec: number;
  gnd2_temp: number;
  gnd2_wet: number;
  gnd2_ec: number;
  gnd3_temp: number;
  gnd3_wet: number;
  gnd3_ec: number;
  innet?: string;
  outnet?: string;
  air_temp?: number;
  air_wet?: number;
  air_light?: string;
  radi?: string;
  co2?: string;
}

/**
 * Layout of one record in the reply's first block. The three soil groups reuse the same field
 * definitions, so only the place of an entry tells `temp1` from `temp2`: keep the message's order.
 */
const indoors = {
  hour: F.hour,
  minute: F.minute,
  temprature: F.temprature,
  wet: F.wet,
  light: F.light,
  temp1: F.gndtemp,
  wet1: F.gndwet,
  ec1: F.gndec,
  temp2: F.gndtemp,
  wet2: F.gndwet,
  ec2: F.gndec,
  temp3: F.gndtemp,
  wet3: F.gndwet,
  ec3: F.gndec,
};

/**
 * Layout of one record in the second block. `outdoorPart` uses only some of these values, but the
 * others must stay listed, because they take up room in the text before later ones such as
 * `air_radiation`.
 */
const outdoors = {
  innet_percent: F.innet_percent,
  outnet_percent: F.outnet_percent,
  air_temp: F.air_temp,
  air_wet: F.air_wet,
  air_light: F.air_light,
  wind_speed: F.wind_speed,
  has_rain: F.has_rain,
  co2Density: F.co2Density,
  waterTemperature: F.waterTemperature,
  backwaterTemp: F.backwaterTemp,
  radiation: F.radiation,
  photosynthesis: F.photosynthesis,
  gndsalt: F.gndsalt,
  gndsalt2: F.gndsalt2,
  gndsalt3: F.gndsalt3,
  gndtds: F.gndtds,
  gndtds2: F.gndtds2,
  gndtds3: F.gndtds3,
  air_radiation: F.air_radiation,
  air_photosynthesis: F.air_photosynthesis,
};

/**
 * Temperatures and humidities arrive in tenths, EC in hundredths: "235" becomes 23.5 degrees and
 * an EC of "125" becomes 1.25. Light stays a text as received.
 */
function indoorRecord(values: ReplyValues<typeof indoors>): HistoryRecord {
  return {
    hour: values.hour,
    minu: values.minute,
    temperature: Number(values.temprature) / 10,
    wet: Number(values.wet) / 10,
    lux: values.light,
    gnd1_temp: Number(values.temp1) / 10,
    gnd1_wet: Number(values.wet1) / 10,
    gnd1_ec: Number(values.ec1) / 100,
    gnd2_temp: Number(values.temp2) / 10,
    gnd2_wet: Number(values.wet2) / 10,
    gnd2_ec: Number(values.ec2) / 100,
    gnd3_temp: Number(values.temp3) / 10,
    gnd3_wet: Number(values.wet3) / 10,
    gnd3_ec: Number(values.ec3) / 100,
  };
}

/**
 * `radi` is taken from `air_radiation`, not from the separate `radiation` entry of the same
 * layout.
 */
function outdoorPart(values: ReplyValues<typeof outdoors>): Partial<HistoryRecord> {
  return {
    innet: values.innet_percent,
    outnet: values.outnet_percent,
    air_temp: Number(values.air_temp) / 10,
    air_wet: Number(values.air_wet) / 10,
    air_light: values.air_light,
    radi: values.air_radiation,
    co2: values.co2Density,
  };
}

/** Returns the records that the reply holds, which may be fewer than it announces. */
export function readDailyHistory(body: string): { records: HistoryRecord[]; trace: string } {
  const head = unpackFields(body, { messageCode: F.messageCode, size: F.size });
  // A size that is not a number counts as zero, so no records are asked for.
  const size = Number(head.values.size) || 0;
  const first = unpackRecords(head.rest, size, indoors);
  // The second block starts where the first one ended, so the first must be unpacked before it,
  // with the same size.
  const second = unpackRecords(first.rest, size, outdoors);
  const records = first.records.map((values, i) => {
    // The second block may hold fewer records. With two indoor records and one outdoor record, the
    // first result has both parts and the second lacks the outdoor properties.
    const more = second.records[i];
    return { ...indoorRecord(values), ...(more && outdoorPart(more)) };
  });
  return { records, trace: first.rest };
}

/** Reads at most 30 records of a zone's day, from the given one on. */
@Injectable()
export class DailyHistoryQueryService {
  private readonly transport = inject(TransportService);

  async query(device: Device, day: string, first: number): Promise<HistoryRecord[]> {
    return (await this.querydebug(device, day, first)).records;
  }

  /** As `query`, with the text of the reply's second block as it came, for finding faults. */
  async querydebug(
    device: Device,
    day: string,
    first: number,
  ): Promise<{ records: HistoryRecord[]; trace: string }> {
    // In the request, `F.size` carries the number of the first record wanted; in the reply, the
    // same field holds the count of records.
    const message = packMessage(
      '012',
      [F.usercode, device.usercode],
      [F.authcode, HISTORY_AUTHCODE],
      [F.serial, device.serial],
      [F.date8, day],
      [F.size, first],
    );
    return readDailyHistory(replyBody(await this.transport.request(device, message)));
  }
}

/** Reads the raw table of a zone's sensors. */
@Injectable()
export class MemDetailQueryService {
  private readonly transport = inject(TransportService);

  /**
   * Returns the reply whole: unlike the history and summary queries, it does not pass it through
   * `replyBody`.
   */
  async inquiry(device: Device): Promise<string> {
    const message = packMessage('308', [F.usercode, device.usercode], [F.serial, device.serial]);
    return this.transport.request(device, message);
  }
}

/** What a controller reports for a sensor that does not answer. */
export const SENSOR_FAULT = '65535';

/** One zone of a site's summary, still as texts. */
export interface ZoneSummary {
  zone: string;
  online: boolean;
  manual: boolean;
  /**
   * A text in tenths, so "235" means 23.5. Compare it with `SENSOR_FAULT` before dividing, since
   * the fault value would turn into 6553.5.
   */
  temperature: string;
  humidity: string;
  co2: string;
  light: string;
  /** Openings of the nets and curtains, in the message's own order. */
  positions: string[];
}

/** Temperatures and humidities stay in tenths. */
export function readZoneSummaries(body: string): ZoneSummary[] {
  // "^" separates zones, "|" a zone's state from its values, and "#" the items within each.
  // "1#1#0|235#600#400#900#50" gives zone 1, online, not manual, temperature "235" and the single
  // position "50".
  return body
    .split('^')
    .map((unit) => unit.split('|'))
    .flatMap(([state = '', values]) => {
      // A unit without "|" is dropped, such as the empty text after a closing "^".
      if (values === undefined) return [];
      // Communication comes before mode here, the reverse of the order in `readZoneDetail`.
      const [zone = '', communication, mode] = state.split('#');
      const [temperature = '', humidity = '', co2 = '', light = '', ...positions] =
        values.split('#');
      // Only "1" counts, so a missing item reads as offline, and for the mode below as not manual.
      const online = communication === '1';
      const manual = mode === '1';
      return [{ zone, online, manual, temperature, humidity, co2, light, positions }];
    });
}

/** Reads a summary of every zone of a site. */
@Injectable()
export class HouseMemoriesQueryService {
  private readonly transport = inject(TransportService);

  async query(device: Device, options?: RequestOptions): Promise<ZoneSummary[]> {
    const message = packMessage('054', [F.usercode, device.usercode]);
    return readZoneSummaries(replyBody(await this.transport.request(device, message, options)));
  }
}

/** Reads the raw live detail of one zone. */
@Injectable()
export class SerialDetailQueryService {
  private readonly transport = inject(TransportService);

  async inquiry(device: Device, options?: RequestOptions): Promise<string> {
    const message = packMessage('310', [F.usercode, device.usercode], [F.serial, device.serial]);
    return this.transport.request(device, message, options);
  }
}

/**
 * `value` and `second` have the same field definition and differ only by their order in the
 * record.
 */
const namedValue = { name: F._name, value: F.lllldata, second: F.lllldata };

/** Reads the named values of a controller. */
@Injectable()
export class NamedValueListQueryService {
  private readonly transport = inject(TransportService);

  async inquiry(device: Device): Promise<ReplyValues<typeof namedValue>[]> {
    const message = packMessage('051', [F.usercode, device.usercode]);
    // The layout below begins with the size and has no message code, unlike the one in
    // `readDailyHistory`, which reads the code first.
    const reply = acceptedReply(await this.transport.request(device, message), '051');
    const { values, rest } = unpackFields(reply, { size: F.size });
    return unpackRecords(rest, Number(values.size) || 0, namedValue).records;
  }
}
