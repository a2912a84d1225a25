import { Injectable, inject } from '@angular/core';
import { parseCaretText } from '../codec/caret-text';
import { FieldCatalog } from '../codec/field-catalog';
import {
  isErrorReply,
  packMessage,
  replyBody,
  responseCodeOf,
  unpackFields,
} from '../codec/packed-message';
import { inflateBase64 } from '../codec/zlib-base64';
import { HouseSession } from '../session/house-session';
import { withoutFileHead } from '../transport/replies';
import { serverMode } from '../transport/server-mode';
import { TransportService } from '../transport/transport.service';
import { decodeScreenText } from './screen-text';

/** The lead character, "010" and the six digits of the length. */
const HEAD_LENGTH = 10;

/** The cloud keeps this file compressed and is asked for it so. */
const COMPRESSED_FILE = 'config/ui/main.json';

/** Reads files of a controller; without a series, those that the cloud keeps for a user. */
@Injectable()
export class ConfigFileQueryService {
  private readonly transport = inject(TransportService);

  /** The file's text; empty when there is no such file. */
  async query(series: string, serial: string, path: string, timeoutMs?: number): Promise<string> {
    const compressed = serverMode() === 'cloud' && path === COMPRESSED_FILE;
    const message = readMessage(serial, path) + (compressed ? 'CM' : '');
    let reply = await this.transport.request(message, { series, timeoutMs });
    if (isErrorReply(reply)) throw reply;
    if (compressed) reply = decodeScreenText(inflateBase64(reply));
    return reply.slice(HEAD_LENGTH);
  }

  /** A day's history, whose reply may begin with two lead characters. */
  async queryCompress(series: string, serial: string, path: string): Promise<string> {
    const reply = await this.transport.request(readMessage(serial, path), { series });
    if (isErrorReply(reply)) throw reply;
    return withoutFileHead(reply);
  }

  /** An XML or flag file, without its line breaks. */
  async queryXml(series: string, serial: string, path: string): Promise<string> {
    const unique = String(Math.floor(Math.random() * 1e9));
    const text = await this.transport.requestAndCutCaret(readMessage(serial, path, unique), series);
    if (isErrorReply(text)) throw text;
    return text;
  }
}

function readMessage(serial: string, path: string, unique = ''): string {
  return packMessage(
    '010',
    [FieldCatalog.serial, serial],
    [FieldCatalog.config_name, path],
    [FieldCatalog.ldata, unique],
  );
}

/** Reads the run states of a zone's tasks into the session. */
@Injectable()
export class RuntimePropertiesQueryService {
  private readonly transport = inject(TransportService);
  private readonly session = inject(HouseSession);

  async query(series: string, serial: string): Promise<void> {
    const path = `runtime/${serial}.properties`;
    const message = packMessage(
      '010',
      [FieldCatalog.serial, serial],
      [FieldCatalog.config_name, path],
    );
    const reply = await this.transport.request(message, { series });
    const { values } = unpackFields(replyBody(reply), {
      messageCode: FieldCatalog.messageCode,
      text: FieldCatalog.lllllldata,
    });
    this.session.runtimeProperties.set(parseCaretText(values.text));
  }
}

/** Writes a file to a controller; without a series, to the cloud. */
@Injectable()
export class ConfigFileUpdateService {
  private readonly transport = inject(TransportService);

  /** Resolves with the response code: "00" written, "05" received incompletely. */
  async update(series: string, usercode: string, path: string, text: string): Promise<string> {
    const message = packMessage(
      '020',
      [FieldCatalog.usercode, usercode],
      [FieldCatalog.config_name, path],
      [FieldCatalog.lllllldata, text],
    );
    const reply = await this.transport.request(message, { series });
    return responseCodeOf(replyBody(reply));
  }
}
