import { SiteRecord, isFertilizer, isGreenhouse, siteOf } from '@core/session/site-list';
import { DEFAULT_HOUSE_ADDRESS, DEFAULT_MACHINE_ADDRESS } from '@settings';
import { EnterpriseDeviceRecord, ListedDevice } from './enterprise-admin.service';

/** A line of an enterprise's device list. Only one that was added here has an address. */
export interface EnterpriseDevice extends EnterpriseDeviceRecord {
  readonly address?: string;
}

export const EMPTY_DEVICE: ListedDevice = { type: '', serias: '', name: '', address: '' };

const USUAL = [DEFAULT_HOUSE_ADDRESS, DEFAULT_MACHINE_ADDRESS];

/** Another type brings its usual address, unless the user has typed one. */
export function addressFor(type: string, address = ''): string {
  if (address !== '' && !USUAL.includes(address)) return address;
  return isFertilizer(type) ? DEFAULT_MACHINE_ADDRESS : DEFAULT_HOUSE_ADDRESS;
}

export function kindOf(type: string): string {
  return isGreenhouse(type) ? '温室' : '水肥';
}

const LISTED = '设备已经被加过，不能重复增加';

export function deviceFault(
  device: ListedDevice,
  devices: readonly EnterpriseDevice[],
): string | undefined {
  if (!device.type) return '请选择设备类型';
  if (!device.serias) return '请输入设备序列号';
  if (!device.name) return '请输入设备名称';
  if (!device.address) return '请输入设备地址';
  const isListed = devices.some(({ serias }) => serias === device.serias);
  return isListed ? LISTED : undefined;
}

/**
 * What was added to a list and taken out of it since `before`, done to the list that the cloud has now. What is
 * there already is not added again.
 */
export function changedList<T>(
  present: readonly T[],
  before: readonly T[],
  after: readonly T[],
  keyOf: (entry: T) => string,
): T[] {
  const removed = before.filter((entry) => !after.includes(entry)).map(keyOf);
  const kept = present.filter((entry) => !removed.includes(keyOf(entry)));
  const keys = kept.map(keyOf);
  const added = after.filter((entry) => !before.includes(entry) && !keys.includes(keyOf(entry)));
  return [...kept, ...added];
}

/** The devices of an enterprise as they are now, with what was edited here. */
export function editedList(
  present: readonly EnterpriseDevice[],
  before: readonly EnterpriseDevice[],
  edited: readonly EnterpriseDevice[],
): EnterpriseDevice[] {
  return changedList(present, before, edited, ({ serias }) => serias);
}

/** The same to be sent. Throws where somebody else has added the same device. */
export function listToSend(...lists: Parameters<typeof editedList>): EnterpriseDevice[] {
  const [, before, edited] = lists;
  const devices = editedList(...lists);
  const isLost = (device: EnterpriseDevice) =>
    !before.includes(device) && !devices.includes(device);
  if (edited.some(isLost)) throw new Error(LISTED);
  return devices;
}

/** Devices whose address nobody here knows: sending the list replaces it by the usual one. */
export function withoutAddress(
  devices: readonly EnterpriseDevice[],
  sites: readonly SiteRecord[],
): EnterpriseDevice[] {
  return devices.filter(({ serias, address }) => !address && !siteOf(sites, serias)?.address);
}

/**
 * The list as it goes back. The cloud never tells the addresses that it has, and takes the list as a whole:
 * the user's own site list knows them, or else they are the usual ones.
 */
export function withAddresses(
  devices: readonly EnterpriseDevice[],
  sites: readonly SiteRecord[],
): ListedDevice[] {
  return devices.map(({ serias, name, type, address }) => ({
    serias,
    name,
    type,
    address: address || siteOf(sites, serias)?.address || addressFor(type),
  }));
}

/** Typed user codes with "/" between them */
export function usersIn(text: string): string[] {
  return text
    .split('/')
    .map((code) => code.trim())
    .filter(Boolean);
}
