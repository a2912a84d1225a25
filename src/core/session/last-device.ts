import { Device, DeviceTexts, Way, deviceOf, deviceTexts } from '../device';

/**
 * The device last opened, for pages that are opened without one and for other programs of the site. A page
 * only starts from it: messages go to the device that the page holds.
 */
export const lastDevice = {
  /** Returns the device last opened in this tab; a new tab begins with the one last opened in any tab. */
  read(): Device {
    const tab = read(sessionStorage, '');
    if (tab.series || tab.address) {
      const server = sessionStorage.getItem('SVR') ?? '';
      return deviceOf(
        tab,
        server === '1' || server === '2',
        server === '2' ? 'machine' : undefined,
      );
    }
    return deviceOf(read(localStorage, 'dev_'));
  },

  write(device: Device): void {
    const texts = deviceTexts(device);
    write(sessionStorage, '', { ...texts, data: '' });
    write(localStorage, 'dev_', { ...texts, user: texts.usercode });
    writeServer(device);
  },

  /** Keeps the state of the device's zone that was shown last. */
  keepData(text: string): void {
    sessionStorage.setItem('data', text);
  },
};

/** Session storage `SVR` and `SVRIP` tell embedded pages the server: 0 cloud, 1 controller, 2 machine. */
export function writeServer({ way, kind }: Pick<Device, 'way' | 'kind'>): void {
  const local = kind === 'machine' ? '2' : '1';
  sessionStorage.setItem('SVR', way === 'cloud' ? '0' : local);
  sessionStorage.setItem('SVRIP', way === 'cloud' ? '0' : way.machine);
}

/** Returns the way to the server that the embedding page has named in session storage. */
export function readServer(): Way {
  const server = sessionStorage.getItem('SVR') ?? '';
  if (!['1', '2'].includes(server)) return 'cloud';
  const address = sessionStorage.getItem('SVRIP') ?? '';
  return deviceOf({ address }, true, server === '2' ? 'machine' : 'greenhouse').way;
}

function read(storage: Storage, prefix: string): Partial<DeviceTexts> {
  const keys = ['address', 'series', 'usercode', 'serial', 'name', 'type'];
  return Object.fromEntries(keys.map((key) => [key, storage.getItem(prefix + key) ?? '']));
}

function write(storage: Storage, prefix: string, texts: Record<string, string>): void {
  for (const [key, text] of Object.entries(texts)) storage.setItem(prefix + key, text);
}
