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

/** The user type of people who work in one zone. */
export const STAFF = '0';

/** How the accounts of greenhouse controllers and of fertigation machines differ. */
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
  /** Reading the list again also empties the form. */
  readonly refreshClears: boolean;
  /** The device has zones, and each member of the zone staff needs one. */
  readonly hasZones: boolean;
  /** Returns the text that the list shows beside a user's name. */
  readonly areaOf: (user: DeviceUser) => string;
  /** The texts for the codes with which the device refuses a change. */
  readonly refusals: Readonly<Record<'save' | 'delete', Readonly<Record<string, string>>>>;
}

export const USER_POLICY = new InjectionToken<UserPolicy>('user policy');

/** Returns the password as the device keeps it. */
export function keptPassword({ password }: UserForm, { keepsLowerCase }: UserPolicy): string {
  return keepsLowerCase ? password.trim().toLowerCase() : password;
}

/** Returns the text for the first fault of an account, in the order of the form, or undefined when it has none. */
export function userFault(user: UserForm, policy: UserPolicy): string | undefined {
  const { id, name, type, roomid } = user;
  if (!id) return '请填写用户账号！';
  if (!/^[a-z]+$/.test(id)) return policy.codeFault;
  // A password of nothing but blanks would reach the device as an empty one.
  if (!keptPassword(user, policy).trim()) return '请填写用户密码！';
  if (!name) return '请填写用户名称！';
  if (!policy.isName.test(name)) return policy.nameFault;
  if (!type) return '请选择用户类型';
  return policy.hasZones && type === STAFF && !roomid ? '请选择工作区域' : undefined;
}
