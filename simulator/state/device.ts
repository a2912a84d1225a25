import { COMMON_FILES } from '../samples/machine-files';

interface DeviceUser {
  code: string;
  password: string;
  name: string;
  /** 0 works in one zone, 1 manages the site, 2 only looks. */
  type: string;
  /** Number of the only zone the user works in, or empty. */
  zone: string;
}

/** What controllers and machines have in common. */
export interface Device {
  readonly series: string;
  readonly files: Map<string, string>;
  readonly users: DeviceUser[];
  /** Numbered variables that screens show and forms set. */
  readonly memory: Map<string, string>;
  version: string;
  upgradeReport: string;
  reachable: boolean;
}

export function newDevice(series: string, files: Iterable<readonly [string, string]>): Device {
  return {
    series,
    files: new Map([...COMMON_FILES, ...files]),
    users: [
      { code: 'admin', password: '123456', name: '管理员', type: '1', zone: '' },
      { code: 'lisi', password: '123456', name: '李四', type: '0', zone: '3' },
    ],
    memory: new Map([
      ['0.2', '15'],
      ['0.6', '1'],
    ]),
    version: '1.0.0',
    upgradeReport: '升级成功',
    reachable: true,
  };
}
