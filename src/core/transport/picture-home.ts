import type { Peer } from '../device';
import { cloudHost } from './cloud-host';

/** Folder with the pictures of a device's own screens. */
export function pictureHome({ way, series }: Peer): string {
  // A page served securely may load nothing else.
  const scheme = location.protocol === 'https:' ? 'https:' : 'http:';
  return way === 'cloud'
    ? `${scheme}//${cloudHost()}/pics/${series}`
    : `http://${way.machine}/pics`;
}
