import { Injectable, inject } from '@angular/core';
import { parseCaretText } from '../codec/caret-text';
import { FieldCatalog } from '../codec/field-catalog';
import {
  acceptedReply,
  isErrorReply,
  packMessage,
  fileOf,
  recordsOf,
  wholeFileOf,
} from '../codec/packed-message';
import { CutReply } from '../failure';
import { inflateBase64 } from '../codec/zlib-base64';
import { Device, Peer } from '../device';
import { RequestOptions, TransportService } from '../transport/transport.service';
import { decodeScreenText } from './screen-text';

/** The cloud sends this file compressed when it is asked to. */
const COMPRESSED_FILE = 'config/ui/main.json';

/** Large files take their time on the slow line to the cloud. */
const CLOUD_TIMEOUT_MS = 30_000;

/** Whoever keeps a file: a device with its zone, or the cloud, which has no zones. */
type FileOwner = Peer & Partial<Pick<Device, 'serial'>>;

/** Reads files of a controller, and those that the `CLOUD` keeps for a user. */
@Injectable()
export class ConfigFileQueryService {
  private readonly transport = inject(TransportService);

  /** Resolves to the file's text, which is empty when there is no such file. */
  async query(owner: FileOwner, path: string, options?: RequestOptions): Promise<string> {
    return fileOf(await this.read(owner, path, options));
  }

  /** Resolves to the records of a file that is only shown; when the file is cut, to those before the cut. */
  async queryRecords(
    owner: FileOwner,
    path: string,
    options?: RequestOptions,
  ): Promise<{ records: string; isWhole: boolean }> {
    return recordsOf(await this.read(owner, path, options));
  }

  /** Reads a file that is written back later. A cut file rejects, and no cache may answer with an older copy. */
  async queryWhole(
    owner: FileOwner,
    path: string,
    hasEnd?: (file: string) => boolean,
  ): Promise<string> {
    const reply = await this.ask(owner, readMessage(owner, path, unique()));
    return wholeFileOf(withoutHead(reply), hasEnd);
  }

  /**
   * Reads a file of "0" and "1" that is written back later. Some replies have no head before the flags, which may
   * themselves look like one.
   */
  async queryFlags(owner: FileOwner, path: string): Promise<string> {
    const reply = await this.ask(owner, readMessage(owner, path, unique()));
    const [, flags] = /^[^01]?([01]+)#\$/.exec(reply) ?? [];
    const file = flags ?? wholeFileOf(withoutHead(reply));
    return file.replace(/\^|#\$/g, '');
  }

  /** Resolves to the text of an XML file, without its line breaks. */
  async queryXml(owner: FileOwner, path: string): Promise<string> {
    const text = await this.transport.requestAndCutCaret(owner, readMessage(owner, path, unique()));
    if (isErrorReply(text)) throw text;
    return text;
  }

  private async read(owner: FileOwner, path: string, options?: RequestOptions): Promise<string> {
    const compressed = owner.way === 'cloud' && path === COMPRESSED_FILE;
    const message = readMessage(owner, path) + (compressed ? 'CM' : '');
    const answer = await this.ask(owner, message, options);
    return withoutHead(compressed ? decodeScreenText(inflateBase64(answer)) : answer);
  }

  private async ask(owner: Peer, message: string, options?: RequestOptions): Promise<string> {
    const answer = await this.transport.request(owner, message, {
      timeoutMs: owner.way === 'cloud' ? CLOUD_TIMEOUT_MS : undefined,
      ...options,
    });
    if (isErrorReply(answer)) throw answer;
    return answer;
  }
}

/** Removes the lead characters and the message code. The length of the file and the file itself remain. */
function withoutHead(reply: string): string {
  const head = /^[^]{0,2}?010(?=\d{6})/.exec(reply);
  if (!head) throw new CutReply();
  return reply.slice(head[0].length);
}

/** Returns a random number that makes a message unique, so that no cache has an answer for it. */
function unique(): string {
  return String(Math.floor(Math.random() * 1e9));
}

function readMessage({ serial }: FileOwner, path: string, unique = ''): string {
  return packMessage(
    '010',
    [FieldCatalog.serial, serial],
    [FieldCatalog.config_name, path],
    [FieldCatalog.ldata, unique],
  );
}

/** Reads the run states of a zone's tasks, each under the key `<code>.status`. */
@Injectable()
export class RuntimePropertiesQueryService {
  private readonly transport = inject(TransportService);

  async query(device: Device): Promise<ReadonlyMap<string, string>> {
    const message = packMessage(
      '010',
      [FieldCatalog.serial, device.serial],
      [FieldCatalog.config_name, `runtime/${device.serial}.properties`],
    );
    const reply = await this.transport.request(device, message);
    if (isErrorReply(reply)) throw reply;
    if (reply.slice(1, 4) !== '010') throw new CutReply();
    return parseCaretText(fileOf(reply.slice(4)));
  }
}

/** Writes a file to a controller, or to the `CLOUD`. Code "05" of a refusal says that the file did not arrive whole. */
@Injectable()
export class ConfigFileUpdateService {
  private readonly transport = inject(TransportService);

  async update(owner: Peer, usercode: string, path: string, text: string): Promise<void> {
    const message = packMessage(
      '020',
      [FieldCatalog.usercode, usercode],
      [FieldCatalog.config_name, path],
      [FieldCatalog.lllllldata, text],
    );
    acceptedReply(await this.transport.request(owner, message), '020');
  }
}
