import { InjectionToken, Type } from '@angular/core';
import { DeviceKind } from '../device';
import { DeviceUser, UserListQuery, UserUpdate } from './user-messages';

/** An account as it is typed. */
export interface UserForm extends DeviceUser {
  password: string;
}

export const EMPTY_USER: UserForm = {
  id: '',
  password: '',
  name: '',
  type: '',
  roomid: '',
  roomname: '',
};

/** Zone staff */
export const STAFF = '0';

/** What sets the accounts of greenhouse controllers and of fertigation machines apart. */
export interface UserPolicy {
  readonly kind: DeviceKind;
  readonly listQuery: Type<UserListQuery>;
  readonly update: Type<UserUpdate>;
  /** The device's own page */
  readonly home: string;
  /** The device keeps passwords in lower case, without blanks around them. */
  readonly keepsLowerCase: boolean;
  readonly codeFault: string;
  readonly isName: RegExp;
  readonly nameFault: string;
  /** Another look at the list begins with an empty form. */
  readonly refreshClears: boolean;
  /** Only some devices have zones for their staff. */
  readonly hasZones: boolean;
  /** What the list says of a user beside the name */
  readonly areaOf: (user: DeviceUser) => string;
  /** What the codes mean by which the device refuses a change */
  readonly refusals: Readonly<Record<'save' | 'delete', Readonly<Record<string, string>>>>;
}

export const USER_POLICY = new InjectionToken<UserPolicy>('user policy');

/** The password as the device keeps it */
export function keptPassword({ password }: UserForm, { keepsLowerCase }: UserPolicy): string {
  return keepsLowerCase ? password.trim().toLowerCase() : password;
}

/** The first thing that is wrong with an account, in the order of the form. */
export function userFault(user: UserForm, policy: UserPolicy): string | undefined {
  const { id, name, type, roomid } = user;
  if (!id) return '请填写用户账号！';
  if (!/^[a-z]+$/.test(id)) return policy.codeFault;
  // A password of blanks would arrive as none.
  if (!keptPassword(user, policy).trim()) return '请填写用户密码！';
  if (!name) return '请填写用户名称！';
  if (!policy.isName.test(name)) return policy.nameFault;
  if (!type) return '请选择用户类型';
  return policy.hasZones && type === STAFF && !roomid ? '请选择工作区域' : undefined;
}
