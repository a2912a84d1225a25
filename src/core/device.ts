import { ParamMap, Params } from '@angular/router';
import { DEFAULT_HOUSE_ADDRESS, DEFAULT_MACHINE_ADDRESS } from '@settings';
import { SiteRecord, isFertilizer } from './session/site-list';

/**
 * How a device is reached: by the cloud service, or straight on the local network. There the greenhouse
 * channel asks the one host and the fertigation channel the other, which mostly are the same.
 */
export type Way = 'cloud' | { readonly house: string; readonly machine: string };

/** What a device is: a controller with zones, or a fertigation machine. */
export type DeviceKind = 'greenhouse' | 'machine';

/** What the transport must know of whoever gets a message. */
export interface Peer {
  readonly way: Way;
  /** Empty for the cloud service itself, and for local devices that go by no series. */
  readonly series: string;
  /** Nobody waits for the answer: what people do goes first. */
  readonly isPolled?: true;
  /** A change rests on the answer: it is waited for even when the page has been left. */
  readonly isNeeded?: true;
}

/** The same device, for queries that are asked again and again by themselves. */
export function polled<T extends Peer>(device: T): T {
  return { ...device, isPolled: true };
}

/**
 * The same device, for what a change reads before it writes. Queries end with their page; if this one
 * did, a change that the user has ordered would be lost without a word.
 */
export function forChange<T extends Peer>(device: T): T {
  return { ...device, isNeeded: true };
}

/**
 * One device as one user works on it: a site, its zone and the way there. Pages make it from their
 * address and hand it to whatever sends, so that no message goes to what was opened meanwhile.
 */
export interface Device extends Peer {
  /** As pages pass it on; messages go by `way`. */
  readonly address: string;
  /** The device's user. */
  readonly usercode: string;
  /** The zone within a greenhouse controller. */
  readonly serial: string;
  readonly name: string;
  readonly kind: DeviceKind;
  /** As pages pass it on: the site's type in the user's list, and for a machine's page the view it opens in. */
  readonly type: string;
  /** The device is reached on the local network. */
  readonly local: boolean;
}

/** The cloud service, which answers for its users' own files and lists. */
export const CLOUD: Peer = { way: 'cloud', series: '' };

const TEXTS = ['address', 'series', 'usercode', 'serial', 'name', 'type'] as const;

export type DeviceTexts = Record<(typeof TEXTS)[number], string>;

/** A text from an address or a field that shall name a file must not lead out of its folder. */
export function leavesFolder(name: string): boolean {
  return /[\\/^]|\.\./.test(name);
}

/** A zone's number names files on the controller. */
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

/** The series numbers of machines begin with "2". Local devices mostly go by none. */
function kindOf({ series = '', type = '' }: Partial<DeviceTexts>): DeviceKind {
  return series.startsWith('2') || isFertilizer(type) ? 'machine' : 'greenhouse';
}

export function deviceTexts(device: Device): DeviceTexts {
  return Object.fromEntries(TEXTS.map((key) => [key, device[key]])) as DeviceTexts;
}

/** Pages that take `name` and `type` for something of their own get the device's beside them. */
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
    // The type of a machine's page is its view, and may say greenhouse elsewhere.
    ...(kind !== kindOf(device) ? { kind } : {}),
  };
}

/** A site of the user's list, reached by the cloud. */
export function deviceOfSite(site: SiteRecord, serial = ''): Device {
  const { series, address, user: usercode, name, type } = site;
  return deviceOf({ series, address, usercode, name, type, serial });
}

/** Under this name things are kept that belong to a device and not to its user. */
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
 * Controllers answer at the address of their list entry as long as it lies in the installation's own
 * network; for any other address the default one is asked.
 */
function localWay(address: string, kind: DeviceKind): Way {
  const usual = kind === 'machine' ? DEFAULT_MACHINE_ADDRESS : DEFAULT_HOUSE_ADDRESS;
  const machine = hostOf(address) || usual;
  const network = usual.replace(/\d+$/, '');
  return { house: machine.startsWith(network) ? machine : usual, machine };
}

/** The host of an address as users and other pages write it; a device is never this very machine. */
function hostOf(address: string): string {
  const host = address.trim().replace(/^[a-z][a-z\d+.-]*:\/\//i, '');
  const [name = ''] = host.split(/[/:?#]/);
  return /^(0|localhost|127\.0\.0\.1)$/i.test(name) ? '' : name;
}
