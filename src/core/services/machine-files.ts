import { Injectable, inject } from '@angular/core';
import { parseCaretText } from '../codec/caret-text';
import { FieldCatalog as F } from '../codec/field-catalog';
import { packMessage, replyBody, unpackFields } from '../codec/packed-message';
import { TransportService } from '../transport/transport.service';

const TIMEOUT_MS = 10_000;

/** A machine's answer to a file message. */
export interface FileReply {
  messageCode: string;
  responseCode: string;
  /** The file, or on failure what the machine says of it. */
  text: string;
}

function readFileReply(body: string): FileReply {
  return unpackFields(body, {
    messageCode: F.messageCode,
    responseCode: F.responseCode,
    text: F.lllllldata,
  }).values;
}

/** Reads named memory variables of a device. */
@Injectable()
export class MemoryQueryService {
  private readonly transport = inject(TransportService);

  async query(
    usercode: string,
    series: string,
    names: readonly string[],
    group?: string,
  ): Promise<Map<string, string>> {
    const message = `461|${usercode}|${names.map((name) => `${name}#`).join('')}`;
    const options = { series, group, timeoutMs: TIMEOUT_MS };
    const body = replyBody(await this.transport.requestFertilizer(message, options));
    if (!body.startsWith('00')) throw body.slice(3);
    return readMemoryValues(body.slice(3));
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

/** The numbering of the machine's commands. */
export const MACHINE_COMMAND = {
  stop: 1,
  start: 2,
  inquiry: 3,
  startDebug: 4,
  stopDebug: 5,
  disable: 6,
} as const;

/** Sends the commands that screens, menus and forms describe; controllers take them on this channel too. */
@Injectable()
export class MemoryUpdateService {
  private readonly transport = inject(TransportService);

  /** Resolves when the device has accepted; rejects with its reason. */
  async updateMem(series: string, usercode: string, command: string): Promise<void> {
    const message = `462|${usercode}|${command}`;
    const body = replyBody(await this.transport.requestFertilizer(message, { series }));
    if (body.startsWith('error')) throw body;
    const [code, reason = ''] = body.split('|');
    if (code !== '00') throw reason;
  }
}

/** Reads a machine's text files. */
@Injectable()
export class MachineFileQueryService {
  private readonly transport = inject(TransportService);

  /** A key=value file. A failed read rejects: an unread file is no empty one. */
  async queryAnother(path: string, series: string): Promise<Map<string, string>> {
    return parseCaretText((await this.readGood(path, series)).text);
  }

  /** A JSON file, its lines broken again. */
  async queryJson(path: string, series: string): Promise<string> {
    const lines = (await this.readGood(path, series)).text.split('^');
    return lines.filter((line) => line !== '#$').join('\n');
  }

  /** A log's lines; none when there is no such file. */
  async queryTxt(path: string, series: string): Promise<string[]> {
    const { text } = await this.read(path, series);
    return text === '' ? [] : text.split('^');
  }

  async read(path: string, series: string, usercode = 'admin'): Promise<FileReply> {
    const message = packMessage('402', [F.usercode, usercode], [F.config_name, path]);
    const options = { series, timeoutMs: TIMEOUT_MS };
    return readFileReply(replyBody(await this.transport.requestFertilizer(message, options)));
  }

  private async readGood(path: string, series: string): Promise<FileReply> {
    const reply = await this.read(path, series);
    if (reply.responseCode !== '00') throw reply.text;
    return reply;
  }
}

export const GARDEN_FILES = {
  groups: 'config/auto/garden.properties',
  schema: 'config/auto/schema.properties',
  sensors: 'config/housesensor.properties',
  interfaces: 'config/IotInterfaces.properties',
} as const;

/** Reads the four files of the irrigation plans. */
@Injectable()
export class GardenConfigQueryService {
  private readonly transport = inject(TransportService);

  send(series: string): Promise<Map<string, string>> {
    return this.read(GARDEN_FILES.groups, series, series);
  }

  querySchema(series: string, usercode: string): Promise<Map<string, string>> {
    return this.read(GARDEN_FILES.schema, series, usercode);
  }

  queryIotSensor(series: string): Promise<Map<string, string>> {
    return this.read(GARDEN_FILES.sensors, series, series);
  }

  queryIotInterfaces(series: string): Promise<Map<string, string>> {
    return this.read(GARDEN_FILES.interfaces, series, series);
  }

  private async read(path: string, series: string, usercode: string): Promise<Map<string, string>> {
    const message = packMessage('402', [F.usercode, usercode], [F.config_name, path]);
    const reply = readFileReply(
      replyBody(await this.transport.requestFertilizer(message, { series })),
    );
    if (reply.responseCode !== '00') throw reply.text || `code=${reply.responseCode}`;
    return parseCaretText(reply.text);
  }
}

/** Writes the irrigation plans. */
@Injectable()
export class GardenConfigWriteService {
  private readonly transport = inject(TransportService);

  /** Resolves with the response code: "00" is written. */
  async send(
    series: string,
    usercode: string,
    entries: ReadonlyMap<string, string | undefined>,
    path: string = GARDEN_FILES.groups,
  ): Promise<string> {
    const text = [...entries].map(([key, value]) => `${key}=${value ?? '0'}`).join('^');
    const message = packMessage(
      '403',
      [F.usercode, usercode],
      [F.config_name, path],
      [F.lllllldata, text],
      [F.option, '0'],
      [F.id, '0'],
      [F.ldata, ''],
      [F.id, '0'],
    );
    const reply = await this.transport.requestFertilizer(message, { series });
    return readFileReply(replyBody(reply)).responseCode;
  }

  updateSchema(
    series: string,
    usercode: string,
    entries: ReadonlyMap<string, string | undefined>,
  ): Promise<string> {
    return this.send(series, usercode, entries, GARDEN_FILES.schema);
  }
}

/** Writes a machine's text files. */
@Injectable()
export class MachineFileWriteService {
  private readonly transport = inject(TransportService);

  /** Resolves with the whole answer: callers test its response code. */
  async send(
    text: string,
    series: string,
    path = 'config/auto/recycler.properties',
  ): Promise<FileReply> {
    const message = packMessage(
      '415',
      [F.usercode, 'admin'],
      [F.config_name, path],
      [F.lllllldata, `${text}^#$`],
    );
    const reply = readFileReply(
      replyBody(await this.transport.requestFertilizer(message, { series })),
    );
    if (Number(reply.messageCode) !== 415) throw `error:response code error:${reply.messageCode}`;
    return reply;
  }
}
