/*
 * Asks a controller for its zones with message 009 and unpacks the reply from front to back. A
 * head gives the number of zones, then each zone's record is followed by its three ground records,
 * and lists with one value for each zone close the reply. Each read starts at what the one before
 * left over, so the order of the reads is the order of the format. In a complete reply, zone i has
 * entry i in the lists and entries 3i to 3i + 2 in the ground records.
 */
import { Injectable, inject } from '@angular/core';
import { HISTORY_AUTHCODE } from '@settings';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import {
  ReplyValues,
  packMessage,
  replyBody,
  unpackFields,
  unpackRecords,
} from '@core/codec/packed-message';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

/**
 * The order of the keys is the order in the reply: a field in the wrong place would shift the
 * values of those behind it.
 */
const zone = {
  serial: F.serial,
  name: F._name,
  temprature: F.temprature,
  wet: F.wet,
  light: F.light,
  innet_status: F.innet_status,
  innet_percent: F.innet_percent,
  outnet_status: F.outnet_status,
  outnet_percent: F.outnet_percent,
  sidewin_status: F.sidewin_status,
  sidewin_percent: F.sidewin_percent,
  skywin_status: F.skywin_status,
  skywin_percent: F.skywin_percent,
  inwarm_status: F.inwarm_status,
  inwarm_percent: F.inwarm_percent,
  water_status: F.water_status,
  switcher_status: F.switcher_status,
  comm_status: F.comm_status,
  /** "1" while the zone is under manual control. */
  control_type: F.control_type,
  side3value: F.side3value,
  manual_water: F.manual_water,
  /** "1" when the zone's nets are set up. */
  onebyte0: F.onebyte0,
  air_temp: F.air_temp,
  air_wet: F.air_wet,
  air_light: F.air_light,
  wind_speed: F.wind_speed,
  has_rain: F.has_rain,
};

const ground = {
  gndtemp: F.gndtemp,
  gndwet: F.gndwet,
  gndec: F.gndec,
  gndsalt: F.gndsalt,
  gndtds: F.gndtds,
};

export type ZoneStatusRecord = ReplyValues<typeof zone>;

type HouseStatus = ReturnType<typeof readHouseStatus>;

function readHouseStatus(body: string) {
  const head = unpackFields(body, { messageCode: F.messageCode, size: F.size });
  // An empty or unreadable count becomes 0; then no zone is read and the lists are asked for no
  // records.
  const size = Number(head.values.size) || 0;
  let rest = head.rest;
  const array: ZoneStatusRecord[] = [];
  /** Three for each zone, zone by zone. */
  const responseUnit27: ReplyValues<typeof ground>[] = [];
  // The end of the text stops the loop, too, so a count that is too high does not add empty zones.
  while (array.length < size && rest !== '') {
    const record = unpackFields(rest, zone);
    const grounds = unpackRecords(record.rest, 3, ground);
    array.push(record.values);
    responseUnit27.push(...grounds.records);
    rest = grounds.rest;
  }
  /** Behind the zones come lists with one value for each zone. */
  const list = (field = F.ldata) => {
    const values = unpackRecords(rest, size, { value: field });
    rest = values.rest;
    return values.records.map(({ value }) => value);
  };
  // The calls run from top to bottom and each moves `rest` on. Even a list that nobody needs must
  // be read to reach those behind it. In the last one, "10^20" becomes ["10", "20"].
  return {
    array,
    responseUnit27,
    co2array: list(),
    watertemparray: list(),
    backwaterarray: list(),
    radiationarray: list(),
    photosynthesisarray: list(),
    ws_radiationarray: list(),
    ws_photosynthesisarray: list(),
    side3statusarray: list(),
    extnet1array: list(),
    extnet2array: list(),
    watertimearray: list(F.lldata).map((times) => times.split('^')),
  };
}

/** The state of every zone that a controller's user may see. */
@Injectable()
export class HouseStatusQueryService {
  private readonly transport = inject(TransportService);

  async query(device: Device): Promise<HouseStatus> {
    const message = packMessage(
      '009',
      [F.authcode, HISTORY_AUTHCODE],
      [F.page],
      [F.usercode, device.usercode],
    );
    return readHouseStatus(replyBody(await this.transport.request(device, message)));
  }
}
