import { isGivenUp } from './transport/transport.service';
import { failureText, isAnswerLost } from './ui/alert-toast-presenter';

/**
 * Makes a change whose outcome can be read. After a lost answer nobody knows it: `isMade` reads again, and the
 * change fails only if it is not found there.
 */
export async function sureChange(
  change: () => Promise<void>,
  isMade: () => Promise<boolean>,
): Promise<void> {
  try {
    await change();
  } catch (failure) {
    if (!isAnswerLost(failure) || !(await isMade().catch(() => false))) throw failure;
  }
}

/** For a reading before a change: when it fails, nothing has been sent, and no answer to that is lost. */
export function notSent(failure: unknown): never {
  if (isGivenUp(failure)) throw failure;
  throw new Error(failureText(failure));
}
