/*
 * Asks a machine for its irrigation groups and for the status of one, and sends the two changes to
 * a group. The services work alike: packMessage() builds the text from a code, the user code and
 * further values, the transport carries it, and acceptedReply() checks the answer for the same
 * code. The two queries then unpack fixed fields first and hand the rest to listOf(), which reads
 * as many records as the size field announces. An id from the first query is what the other three
 * services take.
 */
import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import {
  ReplyFields,
  ReplyValues,
  acceptedReply,
  packMessage,
  unpackFields,
  unpackRecords,
} from '@core/codec/packed-message';
import { CutReply } from '@core/failure';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

/** Valves that are watered together. */
export interface IrrigationGroup {
  id: string;
  name: string;
  /** "0512 08:30:00" */
  last_start_time: string;
}

export interface GardenStatus {
  isManual: boolean;
  groups: readonly IrrigationGroup[];
}

/** The end of a reply: a list as long as the machine says. */
function listOf<F extends ReplyFields>(size: string, text: string, fields: F): ReplyValues<F>[] {
  // Size "2" with a single whole record behind it throws rather than giving a shorter list. An
  // empty size needs its own check, since Number('') is 0 and would pass as an empty list, which
  // only an explicit "0" may mean.
  const { records } = unpackRecords(text, Number(size), fields);
  if (size === '' || records.length < Number(size)) throw new CutReply();
  return records;
}

/**
 * The keys stand in the order of the values in the reply, and moving one would shift what is read
 * after it.
 */
const garden = { offline_boards: F.llldata, size: F.size, istatus: F.control_status };

/**
 * Values that are not used further are listed too: the records follow each other without a gap, so
 * the next one is found only if this one is read to its end.
 */
const gardenGroup = {
  id: F.id,
  name: F._name,
  control_status: F.control_status,
  last_start_time: F.lldata,
  iot_seq: F.ldata,
  parameter1: F.llldata,
  parameter2: F.llldata,
  parameter3: F.llldata,
  parameter4: F.llldata,
};

/**
 * Characters to cut off the front: "20240512 08:30:00" becomes "0512 08:30:00".
 */
const YEAR = 4;

/** All groups of a machine. */
@Injectable()
export class GardenStatusQueryService {
  private readonly transport = inject(TransportService);

  async send(machine: Device): Promise<GardenStatus> {
    const message = packMessage('456', [F.usercode, machine.usercode]);
    const reply = await this.transport.requestFertilizer(machine, message);
    const { values, rest } = unpackFields(acceptedReply(reply, '456'), garden);
    const records = listOf(values.size, rest, gardenGroup);
    // Here istatus tells manual from automatic; in the reply for a single group the same name
    // holds the group's state.
    return {
      isManual: values.istatus === '1',
      groups: records.map(({ id, name, last_start_time }) => ({
        id,
        name,
        last_start_time: last_start_time.slice(YEAR),
      })),
    };
  }
}

/**
 * The radiation values share one field format but not one scale: radi_intensity comes in
 * hundredths, the other two do not.
 */
const group = {
  istatus: F.control_status,
  temperature: F.air_temp,
  humility: F.air_wet,
  lux: F.air_light,
  wind: F.wind_speed,
  rain: F.has_rain,
  co2: F.co2Density,
  radi_intensity: F.radiation,
  radiation: F.radiation,
  last_end_radiation: F.radiation,
  soil_humi: F.ldata,
  last_soil_humi: F.ldata,
  last_irri_time: F.lldata,
  last_irri_end_time: F.lldata,
  cur_irri_time: F.lldata,
  size: F.size,
};

const valve = { board: F.ldata, index: F.ldata, isOpen: F.onebyte0 };

export interface GroupStatus {
  /** How the group stands, by the machine's number for it. */
  state: string;
  /** Hundredths of W/m² */
  radi_intensity: string;
  /** J/cm² */
  radiation: string;
  last_end_radiation: string;
  /** Hundredths of a percent */
  soil_humi: string;
  last_soil_humi: string;
  cur_irri_time: string;
  last_irri_time: string;
  last_irri_end_time: string;
  valves: readonly { key: string; isOpen: boolean }[];
}

/** One group with its valves. */
@Injectable()
export class GroupStatusQueryService {
  private readonly transport = inject(TransportService);

  async send(machine: Device, id: string): Promise<GroupStatus> {
    const message = packMessage('455', [F.usercode, machine.usercode], [F.id, id]);
    const reply = await this.transport.requestFertilizer(machine, message);
    const { values, rest } = unpackFields(acceptedReply(reply, '455'), group);
    const records = listOf(values.size, rest, valve);
    // The spread passes the fixed fields on under their reply names; only state and valves are
    // formed here.
    return {
      ...values,
      state: values.istatus,
      valves: records.map(({ board, index, isOpen }) => ({
        key: `${board}_${index}`,
        isOpen: isOpen === '1',
      })),
    };
  }
}

/** Ends what a group does or waits for. */
@Injectable()
export class IrrigationJobCancelService {
  private readonly transport = inject(TransportService);

  async send(machine: Device, id: string): Promise<void> {
    const message = packMessage('458', [F.usercode, machine.usercode], [F.id, id]);
    // The content is not needed, but the check is: a reply such as "S45801" makes send() reject
    // with code 01, so a resolved promise means the machine has accepted.
    acceptedReply(await this.transport.requestFertilizer(machine, message), '458');
  }
}

/** Sets when a group was watered last: its strategy counts on from there. */
@Injectable()
export class LastIrrigationTimeUpdateService {
  private readonly transport = inject(TransportService);

  /** `time` is `yyyyMMdd HH:mm:ss`. */
  async send(machine: Device, id: string, time: string): Promise<void> {
    const message = packMessage(
      '457',
      [F.usercode, machine.usercode],
      [F.id, id],
      [F.lldata, time],
    );
    acceptedReply(await this.transport.requestFertilizer(machine, message), '457');
  }
}
