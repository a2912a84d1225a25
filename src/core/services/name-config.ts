import { Injectable, inject } from '@angular/core';
import { parseCaretText } from '../codec/caret-text';
import { FieldCatalog } from '../codec/field-catalog';
import { hasEndMark, packMessage } from '../codec/packed-message';
import { Device, Peer } from '../device';
import { CutReply } from '../failure';
import { HouseSession } from '../session/house-session';
import { RequestOptions, TransportService } from '../transport/transport.service';
import { ConfigFileQueryService } from './config-files';

export interface ControllerNames {
  relays: readonly string[];
  devices: readonly string[];
}

/** The rejection that says that nobody has named the controller's outputs yet. */
export const NO_NAMES = 'no data';

export function isUnnamed({ relays, devices }: ControllerNames): boolean {
  return [...relays, ...devices].every((name) => name.trim() === '');
}

/**
 * Reads a name reply without its lead character. Returns undefined when it has no list of names; some replies have
 * only that of the relays.
 */
export function readNameReply(body: string): ControllerNames | undefined {
  const [code, relays, devices = ''] = body.split('^');
  if (!code?.startsWith('00') || relays === undefined) return undefined;
  return { relays: relays.split('#'), devices: devices.split('#') };
}

export interface NameFile extends ControllerNames {
  /** Display texts by variable id; undefined when the file lists none. */
  vars: Record<string, string> | undefined;
  /** Whether the file has arrived whole. Without an end mark the last announced name of each list tells. */
  isWhole: boolean;
}

function readNameFile(text: string): NameFile {
  const file = parseCaretText(text);
  const sizeOf = (kind: string) => Math.min(Number(file.get(`${kind}.size`)) || 0, 1000);
  const list = (kind: string) =>
    Array.from({ length: sizeOf(kind) }, (_, i) => file.get(`${kind}.${i + 1}`) ?? '');
  const isListed = (kind: string) => !sizeOf(kind) || file.has(`${kind}.${sizeOf(kind)}`);
  const ids = file
    .get('vars')
    ?.split('|')
    .filter((id) => id !== '');
  return {
    relays: list('switch'),
    devices: list('device'),
    vars: ids && Object.fromEntries(ids.map((id) => [id, file.get(id) ?? ''])),
    isWhole: hasEndMark(text) || (isListed('switch') && isListed('device')),
  };
}

/** Asks controllers how their relays and devices are called, and keeps the names in the session. */
@Injectable()
export class NameConfigService {
  private readonly transport = inject(TransportService);
  private readonly files = inject(ConfigFileQueryService);
  private readonly session = inject(HouseSession);

  /** Resolves to the raw reply with both name lists. */
  async inquiry(controller: Device, options?: RequestOptions): Promise<string> {
    const message = packMessage('311', [FieldCatalog.usercode, controller.usercode]);
    return this.transport.request(controller, message, options);
  }

  /**
   * Reads the controller's name file into the session, which keeps its earlier names until then, and also when
   * reading fails. Rejects with `NO_NAMES` when the file names nothing.
   */
  async AndLoadNameConfig(controller: Device): Promise<void> {
    const names = await this.queryNameFile(controller);
    // Outputs that are named behind the break would be taken for unnamed ones.
    if (!names.isWhole) throw new CutReply();
    if (names.vars) this.session.setVars(controller, names.vars);
    if (isUnnamed(names)) throw NO_NAMES;
    this.feedNames(controller, names);
  }

  feedNames(controller: Peer, names: ControllerNames): void {
    this.session.setSwichName(controller, names.relays);
    this.session.setDeviceName(controller, names.devices);
  }

  async queryNameFile(controller: Peer & Partial<Device>): Promise<NameFile> {
    return readNameFile(await this.queryConfigName(controller, 'config/nameconfig.properties'));
  }

  /** Resolves to a file's text; an empty file rejects with `NO_NAMES`. */
  async queryConfigName(controller: Peer & Partial<Device>, path: string): Promise<string> {
    const text = await this.files.query(controller, path);
    if (text === '') throw NO_NAMES;
    return text;
  }
}
