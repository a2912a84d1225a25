import { Injectable, inject } from '@angular/core';
import { parseCaretText } from '../codec/caret-text';
import { FieldCatalog } from '../codec/field-catalog';
import { packMessage, replyBody } from '../codec/packed-message';
import { HouseSession } from '../session/house-session';
import { TransportService } from '../transport/transport.service';
import { AlertToastPresenter } from '../ui/alert-toast-presenter';
import { ConfigFileQueryService } from './config-files';

export interface ControllerNames {
  relays: string[];
  devices: string[];
}

/** Text behind the lead character of a name reply; undefined when it brings no names. */
export function readNameReply(body: string): ControllerNames | undefined {
  const [code, relays, devices] = body.split('^');
  if (!code?.startsWith('00') || relays === undefined || devices === undefined) return undefined;
  return { relays: relays.split('#'), devices: devices.split('#') };
}

export interface NameFile extends ControllerNames {
  /** Display texts by variable id; undefined when the file lists none. */
  vars: Record<string, string> | undefined;
}

function readNameFile(text: string): NameFile {
  const file = parseCaretText(text);
  const list = (kind: string) =>
    Array.from(
      { length: Math.min(Number(file.get(`${kind}.size`)) || 0, 1000) },
      (_, i) => file.get(`${kind}.${i + 1}`) ?? '',
    );
  const ids = file
    .get('vars')
    ?.split('|')
    .filter((id) => id !== '');
  return {
    relays: list('switch'),
    devices: list('device'),
    vars: ids && Object.fromEntries(ids.map((id) => [id, file.get(id) ?? ''])),
  };
}

/** Brings a controller's relay and device names into the session. */
@Injectable()
export class NameConfigService {
  private readonly transport = inject(TransportService);
  private readonly message = inject(AlertToastPresenter);
  private readonly files = inject(ConfigFileQueryService);
  private readonly session = inject(HouseSession);

  /** The raw reply with both name lists. */
  async inquiry(
    series: string,
    usercode: string,
    group?: string,
    timeoutMs?: number,
  ): Promise<string> {
    const message = packMessage('311', [FieldCatalog.usercode, usercode]);
    return this.transport.request(message, { series, group, timeoutMs });
  }

  /** Asks for both name lists. */
  async inquiryAndLoadNameConfig2(series: string, usercode: string): Promise<void> {
    let body: string;
    try {
      body = replyBody(await this.inquiry(series, usercode));
    } catch (failure) {
      void this.message.toast(`查询名称配置异常:${failure}`);
      throw failure;
    }
    const names = readNameReply(body);
    if (!names) {
      void this.message.toast(`解析名称配置异常:${body}`);
      throw body;
    }
    this.feedNames(names, series);
  }

  /** Reads the current device's name file, unless its names are held already. */
  async AndLoadNameConfig(): Promise<void> {
    if (this.session.getSwichName().length > 0) return;
    const { series, serial } = this.session.getDevseSsion();
    const names = await this.queryNameFile(series, serial);
    if (names.vars) this.session.setVars(names.vars, series);
    this.feedNames(names, series);
  }

  /** The series goes along: the user may have gone on to another device meanwhile. */
  feedNames(names: ControllerNames, series: string): void {
    this.session.setSwichName(names.relays, series);
    this.session.setDeviceName(names.devices, series);
  }

  async queryNameFile(series: string, serial: string): Promise<NameFile> {
    return readNameFile(await this.queryConfigName(series, serial, 'config/nameconfig.properties'));
  }

  /** A file's text; an empty one rejects with "no data". */
  async queryConfigName(series: string, serial: string, path: string): Promise<string> {
    const text = await this.files.query(series, serial, path);
    if (text === '') throw 'no data';
    return text;
  }
}
