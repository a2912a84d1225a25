import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '@core/codec/field-catalog';
import { ReplyFields, packMessage, replyBody, unpackFields } from '@core/codec/packed-message';
import { CutReply } from '@core/failure';
import { OutputField } from '@core/outputs/outputs';
import { Device } from '@core/device';
import { TransportService } from '@core/transport/transport.service';

const character = F.onebyte0;

/**
 * The settings in the order in which they are sent. They form three blocks, between which requests and replies
 * carry other fields. Outputs have their names from the outputs table.
 */
const first = {
  temperature: F.temprature,
  humidity: F.wet,
  fan1: character,
  fan2: character,
  curton1: character,
  curton2: character,
  innet: character,
  outnet: character,
};
const second = {
  cancelTemperature: F.cancel_temperature,
  cancelHumidity: F.cancel_wet,
  circle: character,
  runSeconds: F.times,
  side: character,
  sky: character,
  keepwarm: character,
  breakSeconds: F.copyTimes,
};
const third = {
  keepwarm2: character,
  unused1: character,
  unused2: F.ldata,
  unused3: F.ldata,
  fan3: character,
  ext1: character,
  ext2: character,
  spare1: character,
  spare2: character,
  spare3: character,
};

type Unused = `unused${1 | 2 | 3}`;
type Setting = Exclude<keyof typeof first | keyof typeof second | keyof typeof third, Unused>;

/** Outputs that a temporary control can drive. */
export type TemporaryOutput = Extract<Setting, OutputField>;

/**
 * The settings as they are sent: temperatures and humidities in tenths, "1" or "0" for switches, position
 * codes.
 */
export type TemporarySettings = Record<Setting, string>;

export interface TemporaryControl {
  responseCode: string;
  running: boolean;
  settings: TemporarySettings;
  /** True when the answer has brought all settings. */
  isWhole: boolean;
}

function readTemporaryControl(body: string): TemporaryControl {
  const { values, rest, isWhole } = unpackFields(body, {
    messageCode: F.messageCode,
    ...first,
    control_status: F.control_status,
    responseCode: F.responseCode,
    ...second,
    ...third,
  });
  // Without the response code nobody knows whether a control runs.
  if (values.messageCode !== '047' || values.responseCode.length < 2) throw new CutReply();
  // In a reply that is longer than its fields, the two extra nets stand at the end.
  const [ext1 = '', ext2 = ''] = rest.length >= 2 ? rest.slice(-2) : [values.ext1, values.ext2];
  return {
    responseCode: values.responseCode,
    running: values.control_status === '2',
    settings: { ...values, ext1, ext2 },
    isWhole,
  };
}

/** Overrides the automatic control of a zone for a while. */
@Injectable()
export class TemporaryControlService {
  private readonly transport = inject(TransportService);

  async query(zone: Device): Promise<TemporaryControl> {
    const control = await this.send(zone, '1');
    if (control.responseCode === '00' && !control.isWhole) throw new CutReply();
    return control;
  }

  /** Starts a temporary control, or changes the settings of one that runs. */
  startControl(zone: Device, settings: TemporarySettings): Promise<TemporaryControl> {
    return this.send(zone, '2', { ...settings, unused1: '0', unused2: '0', unused3: '0' });
  }

  endControl(zone: Device): Promise<TemporaryControl> {
    return this.send(zone, '3');
  }

  private async send(
    zone: Device,
    control: '1' | '2' | '3',
    settings: Readonly<Record<string, string>> = {},
  ): Promise<TemporaryControl> {
    const block = (fields: ReplyFields) =>
      Object.entries(fields).map(([key, field]) => [field, settings[key]] as const);
    const message = packMessage(
      '047',
      [F.serial, zone.serial],
      [F.control_type, control],
      ...block(first),
      ...block(second),
      [F.usercode, zone.usercode],
      ...block(third),
    );
    return readTemporaryControl(replyBody(await this.transport.request(zone, message)));
  }
}
