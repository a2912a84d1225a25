import { Device, deviceKey } from '../device';

/**
 * A device tells the type of its user at each accepted sign-in. Local storage keeps it by device and user, beside
 * the date until which the sign-in counts.
 */

export const VISITOR = '2';

/** The user code of the guest account. */
export const GUEST = 'visitor';

const key = (device: Device) => `usertype_${deviceKey(device)}_${device.usercode}`;

export function userTypeOf(device: Device): string {
  return localStorage.getItem(key(device)) ?? '0';
}

export function rememberUserType(device: Device, type: string): void {
  localStorage.setItem(key(device), type);
}
