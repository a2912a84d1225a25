import { Winner } from './codec/merge';
import { Device, Peer, deviceKey } from './device';
import { isAnswerLost, notSent } from './failure';
import { Questions } from './ui/alert-toast-presenter';

/** How to save a file or list that is written whole. `T` is its content as the page works with it. */
export interface Save<T, P extends Peer = Device> {
  readonly path: string;
  /** Reads what the device has now. */
  readonly read: (device: P) => Promise<T>;
  /**
   * Puts the user's edits into what the device has. Where both sides changed the same thing in different ways, the
   * winner's version stays, and `disputed` names it for the user.
   */
  readonly merge: (present: T, winner: Winner) => { file: T; disputed?: string | undefined };
  /** Returns a text that is equal for files with the same meaning. */
  readonly text: (file: T) => string;
  /** Checks the file, or asks the user, before it is sent. On false nothing is sent. */
  readonly mayWrite?: (file: T) => Promise<boolean>;
  readonly write: (device: P, file: T) => Promise<void>;
  /** Called when the device has taken the file, even if the page was left meanwhile. */
  readonly taken?: (device: P, file: T) => void;
}

export interface Saved<T> {
  readonly file: T;
  readonly winner: Winner;
}

/**
 * Reads what the device has now and writes it back with the user's changes in it. Saves of one file go one after
 * another, since the older one might otherwise arrive last and undo the newer. Resolves to undefined when nothing was
 * written, because the user did not settle a conflict or `mayWrite` said no.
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
  // A conflict with the user's own earlier save needs no question: the later change counts.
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

/** Makes a change. When its answer is lost, it fails only if `isMade` does not find the change on the device. */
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

/**
 * Remembers what was sent. Without an answer it may still arrive later, and must not be taken for somebody else's
 * change then.
 */
export function noteSent(device: Place, path: string, text: string): void {
  lastSent.set(placeOf(device, path), text);
}

export function wasSent(device: Place, path: string, text: string): boolean {
  return lastSent.get(placeOf(device, path)) === text;
}
