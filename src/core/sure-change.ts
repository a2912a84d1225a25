import { isAnswerLost } from './failure';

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
