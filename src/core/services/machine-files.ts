import { Injectable, inject } from '@angular/core';
import { parseCaretText } from '../codec/caret-text';
import { FieldCatalog as F } from '../codec/field-catalog';
import {
  acceptedReply,
  fileOf,
  packMessage,
  replyBody,
  wholeFileOf,
} from '../codec/packed-message';
import { CutReply, Refusal } from '../failure';
import { Device, Peer } from '../device';
import { TextSection, textsOf } from '../i18n/language';
import { TransportService } from '../transport/transport.service';

const texts = {
  notDescribed: ['设备上还没有这个界面：', 'The device does not have this page yet: '],
} as const satisfies TextSection;

/** Reads named memory variables of a device. */
@Injectable()
export class MemoryQueryService {
  private readonly transport = inject(TransportService);

  async query(
    device: Device,
    names: readonly string[],
    group?: string,
  ): Promise<Map<string, string>> {
    const message = `461|${device.usercode}|${names.map((name) => `${name}#`).join('')}`;
    const body = replyBody(await this.transport.requestFertilizer(device, message, { group }));
    if (body.length < 2) throw new CutReply();
    if (!body.startsWith('00')) throw new Refusal(body.slice(0, 2), body.slice(3));
    const values = body.slice(3);
    // Each value ends with "#". Where the last one breaks off, nobody knows what it would have been.
    if (values !== '' && !values.endsWith('#')) throw new CutReply();
    return readMemoryValues(values);
  }
}

function readMemoryValues(text: string): Map<string, string> {
  const values = new Map<string, string>();
  for (const item of text.split('#')) {
    const [name, value, ...more] = item.split('=');
    if (name !== undefined && value !== undefined && more.length === 0) values.set(name, value);
  }
  return values;
}

/** The numbers by which messages name a machine's commands. */
export const MACHINE_COMMAND = {
  stop: 1,
  start: 2,
  inquiry: 3,
  startDebug: 4,
  stopDebug: 5,
  disable: 6,
} as const;

/** Sends the commands that screens, menus and forms describe; controllers, too, take them on this channel. */
@Injectable()
export class MemoryUpdateService {
  private readonly transport = inject(TransportService);

  async updateMem(device: Device, command: string): Promise<void> {
    const message = `462|${device.usercode}|${command}`;
    const body = replyBody(await this.transport.requestFertilizer(device, message));
    if (body.startsWith('error')) throw body;
    const [code = '', reason] = body.split('|');
    if (code.length < 2) throw new CutReply();
    if (code !== '00') throw new Refusal(code, reason);
  }
}

/** Only this code of a refusal means that the machine does not have the file yet. */
const NO_SUCH_FILE = '05';
const EMPTY_FILE = '000000';

/**
 * Reads a machine's text files. A file that is not there yet is read as an empty one, because a new machine has
 * none. Except for logs, a file that arrives cut rejects.
 */
@Injectable()
export class MachineFileQueryService {
  private readonly transport = inject(TransportService);

  /** Resolves to the entries of a key=value file. */
  async queryAnother(machine: Peer, path: string, usercode?: string): Promise<Map<string, string>> {
    return parseCaretText(await this.read(machine, path, usercode));
  }

  /** Resolves to the text of a JSON file, with its line breaks restored. */
  async queryJson(machine: Peer, path: string): Promise<string> {
    const lines = (await this.read(machine, path)).split('^');
    return lines.filter((line) => line !== '#$').join('\n');
  }

  /** Reads the JSON file by which a device describes a page. Rejects without it: there is nothing to show. */
  async queryDescription(machine: Peer, path: string): Promise<string> {
    const text = await this.queryJson(machine, path);
    if (text === '') throw new Error(textsOf(texts).notDescribed + path);
    return text;
  }

  /** Resolves to the lines of a log. */
  async queryTxt(machine: Peer, path: string): Promise<string[]> {
    // A log is only shown, so its length is not checked: some machines count it differently.
    const text = fileOf(await this.ask(machine, path));
    return text === '' ? [] : text.split('^').filter((line) => line !== '#$');
  }

  async read(machine: Peer, path: string, usercode?: string): Promise<string> {
    return wholeFileOf(await this.ask(machine, path, usercode));
  }

  private async ask(machine: Peer, path: string, usercode = 'admin'): Promise<string> {
    const message = packMessage('402', [F.usercode, usercode], [F.config_name, path]);
    const reply = await this.transport.requestFertilizer(machine, message);
    try {
      return acceptedReply(reply, '402', F.lllllldata);
    } catch (failure) {
      if (failure instanceof Refusal && failure.code === NO_SUCH_FILE) return EMPTY_FILE;
      throw failure;
    }
  }
}

export const GARDEN_FILES = {
  groups: 'config/auto/garden.properties',
  schema: 'config/auto/schema.properties',
  sensors: 'config/housesensor.properties',
  interfaces: 'config/IotInterfaces.properties',
} as const;

/** Writes the irrigation plans. */
@Injectable()
export class GardenConfigWriteService {
  private readonly transport = inject(TransportService);

  async send(machine: Device, text: string, path: string): Promise<void> {
    const message = packMessage(
      '403',
      [F.usercode, machine.usercode],
      [F.config_name, path],
      [F.lllllldata, text],
      [F.option, '0'],
      [F.id, '0'],
      [F.ldata, ''],
      [F.id, '0'],
    );
    const reply = await this.transport.requestFertilizer(machine, message);
    acceptedReply(reply, '403', F.lllllldata);
  }
}

/** Writes a machine's text files. */
@Injectable()
export class MachineFileWriteService {
  private readonly transport = inject(TransportService);

  /** `code` is the message code, of which some files have one of their own. */
  async send(
    machine: Peer,
    text: string,
    path = 'config/auto/recycler.properties',
    code: '415' | '417' = '415',
  ): Promise<void> {
    const message = packMessage(
      code,
      [F.usercode, 'admin'],
      [F.config_name, path],
      [F.lllllldata, `${text}^#$`],
    );
    const reply = await this.transport.requestFertilizer(machine, message);
    acceptedReply(reply, code, F.lllllldata);
  }
}
