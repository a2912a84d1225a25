import { Injectable, inject } from '@angular/core';
import { isErrorReply } from '@core/codec/packed-message';
import { CutReply, Refusal } from '@core/failure';
import { CLOUD, Peer } from '@core/device';
import { TransportService } from '@core/transport/transport.service';
import { RELOAD_TOKEN } from '@settings';

export interface EnterpriseRecord {
  id: string;
  name: string;
  /** Codes of the users who may see the devices, separated by "/". */
  user: string;
  /** Codes of those who may change the list of devices. */
  admin: string;
}

/** A device as the cloud lists it. Its local address is written there, but never told. */
export interface EnterpriseDeviceRecord {
  serias: string;
  name: string;
  /** Of its firmware, as far as the cloud knows. */
  version: string;
  type: string;
}

export interface ListedDevice extends Omit<EnterpriseDeviceRecord, 'version'> {
  address: string;
}

/** Of an enterprise and of a device alike */
const FIELDS = 4;

/** Characters that separate the values of these messages. */
export function breaksEnterpriseText(text: string): boolean {
  return /[#|,]/.test(text);
}

/** Enterprises, their devices and users, which the cloud keeps. Each change names who asks for it. */
@Injectable()
export class EnterpriseAdminService {
  private readonly transport = inject(TransportService);

  /** The enterprises of a user. Their users are written back: an answer that is cut rejects. */
  async queryEnterprises(usercode: string, cloud?: Peer): Promise<EnterpriseRecord[]> {
    return (await this.records('0', usercode, cloud)).map(
      ([id = '', name = '', user = '', admin = '']) => ({ id, name, user, admin }),
    );
  }

  /** The list is written back as a whole: one that is cut rejects. */
  async queryDevices(enterprise: string, cloud?: Peer): Promise<EnterpriseDeviceRecord[]> {
    return (await this.records('1', enterprise, cloud)).map(
      ([serias = '', name = '', version = '', type = '']) => ({ serias, name, version, type }),
    );
  }

  /** `current` is the enterprise that is edited, or the one on screen while another is added. */
  async updateEnterprise(
    id: string,
    name: string,
    current: string,
    mode: 'add' | 'edit',
    operator: string,
  ): Promise<void> {
    await this.send(['2', id, name, current, mode === 'add' ? '0' : '1', operator]);
  }

  async updateEnterpriseDevices(
    enterprise: string,
    operator: string,
    devices: readonly ListedDevice[],
  ): Promise<void> {
    const list = devices.map(({ serias, name, address, type }) =>
      [serias, name, address, type].join(','),
    );
    await this.send(['3', enterprise, operator, list.join('|')]);
  }

  async updateEnterpriseUsers(
    enterprise: string,
    operator: string,
    users: readonly string[],
  ): Promise<void> {
    await this.send(['4', enterprise, operator, users.join('|')]);
  }

  async updateEnterpriseAdmins(
    enterprise: string,
    operator: string,
    admins: readonly string[],
  ): Promise<void> {
    // Nobody could change the enterprise any more.
    if (admins.length === 0) throw new Error('请至少保留一位管理员');
    await this.send(['5', enterprise, operator, admins.join('|')]);
  }

  async reloadParameters(token = RELOAD_TOKEN): Promise<void> {
    await this.send(['9', token]);
  }

  private async records(query: '0' | '1', of: string, cloud?: Peer): Promise<string[][]> {
    const text = await this.send([query, of], cloud);
    // An empty list has its separator, too, and each record its closing mark.
    if (text === undefined || /[^|]$/.test(text)) throw new CutReply();
    const records = text
      .split('|')
      .filter(Boolean)
      .map((record) => record.split(','));
    if (records.some(({ length }) => length < FIELDS)) throw new CutReply();
    return records;
  }

  private async send(fields: readonly string[], cloud = CLOUD): Promise<string | undefined> {
    const reply = await this.transport.request(cloud, ['321', ...fields].join('#'));
    if (isErrorReply(reply)) throw reply;
    const [, code = '', text] = reply.split('#');
    if (code.length < 2) throw new CutReply();
    if (code !== '00') throw new Refusal(code, text);
    return text;
  }
}
