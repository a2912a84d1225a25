import { Injectable, inject } from '@angular/core';
import { FieldCatalog } from '../codec/field-catalog';
import {
  CutReply,
  acceptedReply,
  packMessage,
  replyBody,
  unpackFields,
  unpackRecords,
} from '../codec/packed-message';
import { Device } from '../device';
import { SignInKind } from '../services/device-sign-in';
import { TransportService } from '../transport/transport.service';

/** An account on a device. */
export interface DeviceUser {
  id: string;
  name: string;
  type: string;
  /** The zone of zone staff; empty for all others. */
  roomid: string;
  roomname: string;
}

const OPTIONS = { add: '0', update: '1', delete: '2' } as const;
const OWN_PASSWORD = '3';

const FIRST_RECORD = '0';
const LAST_RECORD = '1000';

/** The accounts that greenhouse controllers and fertigation machines keep. */
@Injectable()
export class DeviceUserService {
  private readonly transport = inject(TransportService);

  async queryUser(device: Device, kind: SignInKind): Promise<DeviceUser[]> {
    const { messageCode, total_rec, rec_size, id, _name, type, roomid, roomname } = FieldCatalog;
    const reply = await this.send(
      device,
      kind,
      packMessage(
        '041',
        [FieldCatalog.start_rec, FIRST_RECORD],
        [FieldCatalog.end_rec, LAST_RECORD],
      ),
    );
    const head = unpackFields(replyBody(reply), { messageCode, total_rec, rec_size });
    if (head.values.messageCode !== '041' || !head.isWhole) throw new CutReply();
    const count = Number(head.values.total_rec);
    return unpackRecords(head.rest, count, { id, name: _name, type, roomid, roomname }).records;
  }

  /** A machine is also told who asks for the change. */
  async updateUser(
    device: Device,
    kind: SignInKind,
    change: keyof typeof OPTIONS,
    user: Partial<DeviceUser> & { password?: string },
  ): Promise<void> {
    const message = packMessage(
      '043',
      [FieldCatalog.option, OPTIONS[change]],
      [FieldCatalog.usercode, user.id],
      [FieldCatalog.userpsswd, user.password],
      [FieldCatalog._name, user.name],
      [FieldCatalog.type, user.type],
      [FieldCatalog.roomid, user.roomid],
    );
    const operator = kind === 'machine' ? FieldCatalog.usercode.pack(device.usercode) : '';
    accept(await this.send(device, kind, message + operator));
  }

  /** Only machines know this order. The new password travels where the name stands. */
  async updateUserPassword(machine: Device, before: string, after: string): Promise<void> {
    const message = packMessage(
      '043',
      [FieldCatalog.option, OWN_PASSWORD],
      [FieldCatalog.usercode, machine.usercode],
      [FieldCatalog.userpsswd, before],
      [FieldCatalog._name, after],
      [FieldCatalog.type],
      [FieldCatalog.roomid],
      [FieldCatalog.usercode],
    );
    accept(await this.send(machine, 'machine', message));
  }

  private send(device: Device, kind: SignInKind, message: string): Promise<string> {
    return kind === 'greenhouse'
      ? this.transport.request(device, message)
      : this.transport.requestFertilizer(device, message);
  }
}

function accept(reply: string): void {
  acceptedReply(reply, '043', FieldCatalog.llldata);
}
