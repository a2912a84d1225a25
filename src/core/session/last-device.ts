import { Device, DeviceTexts, Way, deviceOf, deviceTexts } from '../device';

/**
 * The device last opened, for pages that are opened without one and for other programs of the site.
 * It says where to start from; no message is ever addressed by it.
 */
export const lastDevice = {
  /** This tab's own; a new tab begins with that of the others. */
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

  /** The state of its zone that was shown last. */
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

/** The server that the embedding page has told. */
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
