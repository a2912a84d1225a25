import { DEFAULT_HOUSE_ADDRESS, DEFAULT_MACHINE_ADDRESS } from '@settings';

/** Session storage `SVR`: which way messages go. Pages may change it; each message reads it afresh. */
export type ServerMode = 'cloud' | 'house' | 'machine';

const CODES: Record<ServerMode, string> = { cloud: '0', house: '1', machine: '2' };

export function serverMode(): ServerMode {
  const code = sessionStorage.getItem('SVR') ?? '0';
  if (code === '1') return 'house';
  if (code === '2') return 'machine';
  if (code !== '0') console.warn(`不能识别的SVR:${code}`);
  return 'cloud';
}

/** The local device's address goes with the mode; the cloud needs none. */
export function setServerMode(mode: ServerMode, address = defaultAddress(mode)): void {
  sessionStorage.setItem('SVR', CODES[mode]);
  sessionStorage.setItem('SVRIP', address);
}

export function defaultAddress(mode: ServerMode): string {
  if (mode === 'cloud') return '0';
  return mode === 'house' ? DEFAULT_HOUSE_ADDRESS : DEFAULT_MACHINE_ADDRESS;
}

/** Host and port of an address as users and other pages write it; a device is never this very machine. */
export function localAddress(address: string, mode: ServerMode): string {
  const host =
    address
      .trim()
      .replace(/^https?:\/\//i, '')
      .split('/')[0] ?? '';
  return /^(|0|(localhost|127\.0\.0\.1)(:.*)?)$/.test(host) ? defaultAddress(mode) : host;
}

export function localDeviceAddress(): string | null {
  return sessionStorage.getItem('SVRIP');
}

/** A packaged app has no serving host: its cloud messages go to the cloud host by name. */
export function isPackagedApp(
  page: Pick<Location, 'protocol' | 'hostname' | 'port'> = location,
): boolean {
  if ('Capacitor' in globalThis || 'cordova' in globalThis) return true;
  if (['file:', 'app:', 'capacitor:', 'ionic:'].includes(page.protocol.toLowerCase())) return true;
  return page.hostname.toLowerCase() === 'localhost' && (page.port === '' || page.port === '8080');
}
