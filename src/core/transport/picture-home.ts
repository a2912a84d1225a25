import { cloudHost } from './cloud-host';
import { localAddress, localDeviceAddress, serverMode } from './server-mode';

/** Folder with the pictures of a device's own screens. */
export function pictureHome(series: string): string {
  // A page served securely may load nothing else.
  const scheme = location.protocol === 'https:' ? 'https:' : 'http:';
  const mode = serverMode();
  return mode === 'cloud'
    ? `${scheme}//${cloudHost()}/pics/${series}`
    : `http://${localAddress(localDeviceAddress() ?? '', mode)}/pics`;
}
