import { Device, deviceKey } from '../device';

/** The user types that devices gave at their users' last accepted sign-in, beside the sign-in dates. */

export const VISITOR = '2';

/** The code of the guest account. */
export const GUEST = 'visitor';

const key = (device: Device) => `usertype_${deviceKey(device)}_${device.usercode}`;

export function userTypeOf(device: Device): string {
  return localStorage.getItem(key(device)) ?? '0';
}

export function rememberUserType(device: Device, type: string): void {
  localStorage.setItem(key(device), type);
}
