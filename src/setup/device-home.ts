import { Device } from '@core/device';

/** The device's own page, from whose menu and screens this room's pages are opened. */
export function homeOf({ kind }: Device): string {
  return kind === 'machine' ? '/fertilizer' : '/house-detail';
}
