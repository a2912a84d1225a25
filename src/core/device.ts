import { ParamMap, Params } from '@angular/router';
import { DEFAULT_HOUSE_ADDRESS, DEFAULT_MACHINE_ADDRESS } from '@settings';
import { SiteRecord, isFertilizer } from './session/site-list';

/**
 * How a device is reached: by the cloud service, or straight on the local network. Locally, messages of the
 * greenhouse channel go to `house` and those of the fertigation channel to `machine`, mostly the same host.
 */
export type Way = 'cloud' | { readonly house: string; readonly machine: string };

/** What a device is: a controller with zones, or a fertigation machine. */
export type DeviceKind = 'greenhouse' | 'machine';

/** The receiver of a message, as far as the transport needs to know it. */
export interface Peer {
  readonly way: Way;
  /** Empty for the cloud service itself, and for local devices that go by no series. */
  readonly series: string;
  /** Set for queries that the app repeats by itself. They give way to what a person does. */
  readonly isPolled?: true;
  /** Set for queries that belong to a change. They are not given up when the page is left. */
  readonly isNeeded?: true;
}

/** Returns the device marked for queries that the app repeats by itself. */
export function polled<T extends Peer>(device: T): T {
  return { ...device, isPolled: true };
}

/**
 * Returns the device marked for what a change reads before it writes. Other queries are given up when their page is
 * left; if these were, the change would be lost without a notice.
 */
export function forChange<T extends Peer>(device: T): T {
  return { ...device, isNeeded: true };
}

/**
 * One device as one user works on it: a site, its zone and the way there. Pages read it from their address and pass
 * it on with each message, so that no message goes to a device that was opened meanwhile.
 */
export interface Device extends Peer {
  /** The address as pages pass it on to each other. Messages are sent by `way`. */
  readonly address: string;
  /** The user as whom the device is asked, not the cloud's user. */
  readonly usercode: string;
  /** The zone within a greenhouse controller. */
  readonly serial: string;
  readonly name: string;
  readonly kind: DeviceKind;
  /** The site's type in the user's list. For the page of a machine, the view in which it opens. */
  readonly type: string;
  /** True when the device is reached on the local network. */
  readonly local: boolean;
}

/** The cloud service, which answers for its users' own files and lists. */
export const CLOUD: Peer = { way: 'cloud', series: '' };

const TEXTS = ['address', 'series', 'usercode', 'serial', 'name', 'type'] as const;

export type DeviceTexts = Record<(typeof TEXTS)[number], string>;

/** Tells whether a file name would lead out of its folder. Names from addresses and fields are checked with this. */
export function leavesFolder(name: string): boolean {
  return /[\\/^]|\.\./.test(name);
}

/** The zone's number becomes part of file names on the controller, so an unsafe one is dropped. */
const zoneOf = (serial: string) => (leavesFolder(serial) ? '' : serial);

export function deviceOf(
  texts: Partial<DeviceTexts>,
  local = false,
  kind: DeviceKind = kindOf(texts),
): Device {
  const { address = '', series = '', usercode = '', serial = '', name = '', type = '' } = texts;
  const way = local ? localWay(address, kind) : 'cloud';
  return { way, series, address, usercode, serial: zoneOf(serial), name, kind, type, local };
}

/** The series numbers of machines begin with "2". Most local devices have none: there the type tells. */
function kindOf({ series = '', type = '' }: Partial<DeviceTexts>): DeviceKind {
  return series.startsWith('2') || isFertilizer(type) ? 'machine' : 'greenhouse';
}

export function deviceTexts(device: Device): DeviceTexts {
  return Object.fromEntries(TEXTS.map((key) => [key, device[key]])) as DeviceTexts;
}

/**
 * Reads the device from a page's address. Pages that use `name` and `type` for something else get the device's own
 * as `DName` and `DType`.
 */
export function readDevice(params: ParamMap, kind?: DeviceKind): Device {
  const texts = Object.fromEntries(TEXTS.map((key) => [key, params.get(key) ?? '']));
  const name = params.get('DName') ?? texts['name'] ?? '';
  const type = params.get('DType') ?? texts['type'] ?? '';
  const told = params.get('kind') === 'machine' ? 'machine' : undefined;
  return deviceOf({ ...texts, name, type }, params.get('local') === '1', kind ?? told);
}

/** The query parameters that open another page for the same device. */
export function deviceQueryParams(device: Device): Params {
  const { kind, local } = device;
  return {
    ...deviceTexts(device),
    ...(local ? { local: '1' } : {}),
    // For a machine the type may name a view, and would be taken for that of a greenhouse.
    ...(kind !== kindOf(device) ? { kind } : {}),
  };
}

/** Returns the device for a site of the user's list, reached by the cloud. */
export function deviceOfSite(site: SiteRecord, serial = ''): Device {
  const { series, address, user: usercode, name, type } = site;
  return deviceOf({ series, address, usercode, name, type, serial });
}

/** The key under which data is kept that belongs to a device, whoever uses it. */
export function deviceKey({ way, series }: Peer): string {
  return way === 'cloud' ? series : `${series}@${way.house}`;
}

export function isSameDevice(one: Device, other: Device): boolean {
  return (
    one.local === other.local &&
    one.kind === other.kind &&
    TEXTS.every((key) => one[key] === other[key])
  );
}

/**
 * Greenhouse messages go to the address in the site list only if it lies in the installation's own network, otherwise
 * to the default address.
 */
function localWay(address: string, kind: DeviceKind): Way {
  const usual = kind === 'machine' ? DEFAULT_MACHINE_ADDRESS : DEFAULT_HOUSE_ADDRESS;
  const machine = hostOf(address) || usual;
  const network = usual.replace(/\d+$/, '');
  return { house: machine.startsWith(network) ? machine : usual, machine };
}

/** Returns the host of an address, or nothing for this machine itself, which is never a device. */
function hostOf(address: string): string {
  const host = address.trim().replace(/^[a-z][a-z\d+.-]*:\/\//i, '');
  const [name = ''] = host.split(/[/:?#]/);
  return /^(0|localhost|127\.0\.0\.1)$/i.test(name) ? '' : name;
}
