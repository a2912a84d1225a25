import { Injectable, inject } from '@angular/core';
import { FieldCatalog } from '../codec/field-catalog';
import {
  acceptedReply,
  packMessage,
  replyBody,
  unpackFields,
  unpackRecords,
} from '../codec/packed-message';
import { CutReply } from '../failure';
import { Device } from '../device';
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

type AccountTexts = Partial<DeviceUser> & { password?: string };

const OPTIONS = { add: '0', update: '1', delete: '2', ownPassword: '3' } as const;

export type UserChange = 'add' | 'update' | 'delete';

/** The query for a device's accounts, whether it is a greenhouse controller or a fertigation machine. */
export interface UserListQuery {
  /** With 'whole', a list that breaks off rejects: the accounts that it lacks would be taken for new ones. */
  queryUser(device: Device, extent?: 'whole'): Promise<DeviceUser[]>;
}

export interface UserUpdate {
  updateUser(device: Device, change: UserChange, user: AccountTexts): Promise<void>;
}

@Injectable()
export class LocalUserListQueryService implements UserListQuery {
  private readonly transport = inject(TransportService);

  async queryUser(controller: Device, extent?: 'whole'): Promise<DeviceUser[]> {
    return readUsers(await this.transport.request(controller, listMessage()), extent);
  }
}

@Injectable()
export class MachineUserListQueryService implements UserListQuery {
  private readonly transport = inject(TransportService);

  async queryUser(machine: Device, extent?: 'whole'): Promise<DeviceUser[]> {
    return readUsers(await this.transport.requestFertilizer(machine, listMessage()), extent);
  }
}

@Injectable()
export class LocalUserUpdateService implements UserUpdate {
  private readonly transport = inject(TransportService);

  async updateUser(controller: Device, change: UserChange, user: AccountTexts): Promise<void> {
    accept(await this.transport.request(controller, userMessage(change, user)));
  }
}

@Injectable()
export class MachineUserUpdateService implements UserUpdate {
  private readonly transport = inject(TransportService);

  /** A machine is also told who asks for the change. */
  async updateUser(machine: Device, change: UserChange, user: AccountTexts): Promise<void> {
    const message = userMessage(change, user) + FieldCatalog.usercode.pack(machine.usercode);
    accept(await this.transport.requestFertilizer(machine, message));
  }
}

@Injectable()
export class MachinePasswordUpdateService {
  private readonly transport = inject(TransportService);

  /** The message carries the new password in the field for the name. */
  async updateUserPassword(machine: Device, before: string, after: string): Promise<void> {
    const user = { id: machine.usercode, password: before, name: after };
    const message = userMessage('ownPassword', user) + FieldCatalog.usercode.pack('');
    accept(await this.transport.requestFertilizer(machine, message));
  }
}

/** Returns the message that asks for all accounts. */
function listMessage(): string {
  return packMessage('041', [FieldCatalog.start_rec, '0'], [FieldCatalog.end_rec, '1000']);
}

function readUsers(reply: string, extent?: 'whole'): DeviceUser[] {
  const { messageCode, total_rec, rec_size, id, _name, type, roomid, roomname } = FieldCatalog;
  const head = unpackFields(replyBody(reply), { messageCode, total_rec, rec_size });
  if (head.values.messageCode !== '041' || !head.isWhole) throw new CutReply();
  const count = Number(head.values.total_rec);
  const users = unpackRecords(head.rest, count, {
    id,
    name: _name,
    type,
    roomid,
    roomname,
  }).records;
  // Some devices announce more than they list; the second number is then the true one.
  const least = Math.min(count, Number(head.values.rec_size));
  if (extent === 'whole' && !(users.length >= least)) throw new CutReply();
  return users;
}

function userMessage(option: keyof typeof OPTIONS, user: AccountTexts): string {
  return packMessage(
    '043',
    [FieldCatalog.option, OPTIONS[option]],
    [FieldCatalog.usercode, user.id],
    [FieldCatalog.userpsswd, user.password],
    [FieldCatalog._name, user.name],
    [FieldCatalog.type, user.type],
    [FieldCatalog.roomid, user.roomid],
  );
}

function accept(reply: string): void {
  acceptedReply(reply, '043', FieldCatalog.llldata);
}
