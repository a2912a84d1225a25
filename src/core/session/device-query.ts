import { ParamMap, Params } from '@angular/router';
import { ServerMode, localAddress, setServerMode } from '../transport/server-mode';
import { isFertilizer } from './site-list';

/** The site and zone that a page works on: what travels from page to page in the address. */
export interface DeviceQuery {
  address: string;
  series: string;
  /** The device's user. */
  usercode: string;
  /** The zone within a greenhouse controller. */
  serial: string;
  name: string;
  /** The site's type; the fertigation pages use it for the machine's view. */
  type: string;
  /** The device is reached on the local network. */
  local: boolean;
}

function readTexts(textOf: (key: string) => string | null): Omit<DeviceQuery, 'local'> {
  const text = (key: string) => textOf(key) ?? '';
  return {
    address: text('address'),
    series: text('series'),
    usercode: text('usercode'),
    serial: text('serial'),
    name: text('name'),
    type: text('type'),
  };
}

export function readDeviceQuery(params: ParamMap): DeviceQuery {
  return { ...readTexts((key) => params.get(key)), local: params.get('local') === '1' };
}

/** The query parameters that open another page for the same device. */
export function deviceQueryParams({ local, ...device }: DeviceQuery): Params {
  return local ? { ...device, local: '1' } : device;
}

/** How the device is reached. */
export function modeOf({ local, type }: Pick<DeviceQuery, 'local' | 'type'>): ServerMode {
  if (!local) return 'cloud';
  return isFertilizer(type) ? 'machine' : 'house';
}

/**
 * Sends messages the device's way from now on. The user may come to it through the browser's history
 * from a device that is reached otherwise: the local controller must not get another's commands.
 */
export function turnTo(device: Pick<DeviceQuery, 'local' | 'type' | 'address'>): void {
  const mode = modeOf(device);
  setServerMode(mode, device.local ? localAddress(device.address, mode) : undefined);
}

/**
 * The device last opened, for pages and services that run without a query. All tabs and frames share
 * it: a page that sends by it writes it right before each send.
 */
export const selectedDevice = {
  read: () => readTexts((key) => localStorage.getItem(`dev_${key}`)),
  write({ address, series, usercode, serial, name, type }: DeviceQuery): void {
    const texts = { address, series, usercode, serial, name, type, user: usercode };
    for (const [key, text] of Object.entries(texts)) localStorage.setItem(`dev_${key}`, text);
  },
};
