import { textsOf } from '../i18n/language';
import { isChanging } from '../transport/changes';
import { deviceWork } from './device-work.texts';
import { tellInPassing } from './notices';

/** Calls `begin`, which restarts the app, unless a device is being changed: the restart would break that off. */
export function restart(begin: () => void): void {
  if (isChanging()) tellInPassing(textsOf(deviceWork).changing, 5000);
  else begin();
}
