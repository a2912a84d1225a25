import { Winner } from './codec/merge';
import { Device, Peer, deviceKey } from './device';
import { isAnswerLost, notSent } from './failure';
import { Questions } from './ui/alert-toast-presenter';

/** A file or list that is written whole, `T` as the page works with it. */
export interface Save<T, P extends Peer = Device> {
  readonly path: string;
  /** What the device has now. */
  readonly read: (device: P) => Promise<T>;
  /**
   * Puts what was edited into it. `disputed` says in words what both sides have changed, each in another way;
   * there the winner's version stays.
   */
  readonly merge: (present: T, winner: Winner) => { file: T; disputed?: string | undefined };
  /** What those have in common that mean the same. */
  readonly text: (file: T) => string;
  /** What has to be known or agreed to before it is sent. With false nothing is. */
  readonly mayWrite?: (file: T) => Promise<boolean>;
  readonly write: (device: P, file: T) => Promise<void>;
  /** The device has it, whether or not the user has waited for that. */
  readonly taken?: (device: P, file: T) => void;
}

export interface Saved<T> {
  readonly file: T;
  readonly winner: Winner;
}

/**
 * Reads what the device has now and writes it back with the changes in it. Saves of one file go one after another:
 * otherwise the older one might come in last, and undo the newer. Nothing when nobody decided a dispute.
 */
export function saveOnto<T, P extends Peer = Device>(
  device: P,
  save: Save<T, P>,
  questions: Pick<Questions, 'askWhoseStays'>,
): Promise<Saved<T> | undefined> {
  const place = placeOf(device, save.path);
  const before = newest.get(place);
  const saved = Promise.allSettled([before]).then(() => saveNow(device, save, questions));
  newest.set(place, saved);
  const end = () => newest.get(place) === saved && newest.delete(place);
  saved.then(end, end);
  return saved;
}

const newest = new Map<string, Promise<unknown>>();

async function saveNow<T, P extends Peer>(
  device: P,
  { path, read, merge, text, mayWrite, write, taken }: Save<T, P>,
  questions: Pick<Questions, 'askWhoseStays'>,
): Promise<Saved<T> | undefined> {
  const present = await read(device).catch(notSent);
  const { disputed } = merge(present, 'mine');
  let winner: Winner | undefined = 'mine';
  // The later one of two own changes counts.
  if (disputed && !wasSent(device, path, text(present))) {
    winner = await questions.askWhoseStays(disputed);
  }
  if (!winner) return undefined;
  const { file } = merge(present, winner);
  if (winner === 'mine' || text(file) !== text(present)) {
    if (mayWrite && !(await mayWrite(file))) return undefined;
    noteSent(device, path, text(file));
    await sureChange(
      () => write(device, file),
      async () => text(await read(device)) === text(file),
    );
    taken?.(device, file);
  }
  return { file, winner };
}

/** After a lost answer nobody knows whether the change was made: it fails only if that is not to be seen. */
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

const lastSent = new Map<string, string>();

type Place = Peer & Partial<Pick<Device, 'serial'>>;

const placeOf = (device: Place, path: string) =>
  `${deviceKey(device)} ${device.serial ?? ''} ${path}`;

/** It may arrive after all when no answer has come: then it is nobody else's. */
export function noteSent(device: Place, path: string, text: string): void {
  lastSent.set(placeOf(device, path), text);
}

export function wasSent(device: Place, path: string, text: string): boolean {
  return lastSent.get(placeOf(device, path)) === text;
}
