import { Device } from '@core/device';
import { isFertilizer } from '@core/session/site-list';

/** Series numbers begin with the kind of device: "1" for greenhouse controllers, "2" for machines. */
export function isMachine({ series, type }: Device): boolean {
  return series.startsWith('2') || (!series.startsWith('1') && isFertilizer(type));
}

/** The device's own page, from whose menu and screens this room's pages are opened. */
export function homeOf(device: Device): string {
  return isMachine(device) ? '/fertilizer' : '/house-detail';
}
