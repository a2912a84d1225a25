import { textsOf } from '../i18n/language';
import { isChanging } from '../transport/changes';
import { deviceWork } from './device-work.texts';
import { tellInPassing } from './notices';

/** Lets the user begin the app anew, but not while a device is being told something: that would end with it. */
export function restart(begin: () => void): void {
  if (isChanging()) tellInPassing(textsOf(deviceWork).changing, 5000);
  else begin();
}
