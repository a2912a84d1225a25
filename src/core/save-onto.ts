import { Device, deviceKey } from './device';
import { sureChange } from './sure-change';
import { notSent } from './failure';
import { Questions, Winner } from './ui/alert-toast-presenter';

/** A file or list that is written whole, `T` as the page works with it. */
export interface Save<T> {
  readonly path: string;
  /** What the device has now. */
  readonly read: (device: Device) => Promise<T>;
  /**
   * Puts what was edited into it. `disputed` says in words what both sides have changed, each in another way;
   * there the winner's version stays.
   */
  readonly merge: (present: T, winner: Winner) => { file: T; disputed?: string | undefined };
  /** What those have in common that mean the same. */
  readonly text: (file: T) => string;
  readonly write: (device: Device, file: T) => Promise<void>;
  /** The device has it, whether or not the user has waited for that. */
  readonly taken?: (device: Device, file: T) => void;
}

export interface Saved<T> {
  readonly file: T;
  readonly winner: Winner;
}

/** Reads what the device has now and writes it back with the changes in it. Nothing when nobody decided a dispute. */
export async function saveOnto<T>(
  device: Device,
  { path, read, merge, text, write, taken }: Save<T>,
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
    noteSent(device, path, text(file));
    await sureChange(
      () => write(device, file),
      async () => text(await read(device)) === text(file),
    );
    taken?.(device, file);
  }
  return { file, winner };
}

const lastSent = new Map<string, string>();

const placeOf = (device: Device, path: string) => `${deviceKey(device)} ${device.serial} ${path}`;

/** It may arrive after all when no answer has come: then it is nobody else's. */
export function noteSent(device: Device, path: string, text: string): void {
  lastSent.set(placeOf(device, path), text);
}

export function wasSent(device: Device, path: string, text: string): boolean {
  return lastSent.get(placeOf(device, path)) === text;
}
