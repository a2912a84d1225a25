import { toScaled } from '@core/numbers';
import { ConfigDraft } from './store/config-store';

/** A number that was not edited goes back as it came. A typed "5." becomes "5": controllers read whole numbers. */
export function writeNumber(draft: ConfigDraft, key: string, typed: string): void {
  if (draft.get(key) !== typed) draft.set(key, toScaled(typed, 1)!);
}
