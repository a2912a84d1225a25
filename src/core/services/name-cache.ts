import { Peer, deviceKey } from '../device';
import { ControllerNames, isUnnamed, readNameReply } from './name-config';

const key = (controller: Peer) => `CFG${deviceKey(controller)}`;

/**
 * Reads the text that caches and frames hold: a controller's series, "^" and its whole name reply. Returns undefined
 * when it names nothing: by now the controller may have been given names.
 */
export function readKeptNames(text: string): ControllerNames | undefined {
  const [, ...reply] = text.split('^');
  const names = readNameReply(reply.join('^').slice(1));
  return names && !isUnnamed(names) ? names : undefined;
}

/** The names that each controller told last, for all pages. A controller that told none is asked again. */
export const nameCache = {
  read(controller: Peer): ControllerNames | undefined {
    return readKeptNames(localStorage.getItem(key(controller)) ?? '');
  },

  /** Keeps a whole name reply. Returns false, and keeps nothing, when the reply has no list of names. */
  store(controller: Peer, reply: string): boolean {
    if (!readNameReply(reply.slice(1))) return false;
    localStorage.setItem(key(controller), `${controller.series}^${reply}`);
    return true;
  },

  /** Brings the kept reply up to date after a renaming: it becomes what the controller would answer now. */
  renew(controller: Peer, { relays, devices }: ControllerNames): void {
    if (!nameCache.read(controller)) return;
    nameCache.store(controller, `S00^${relays.join('#')}^${devices.join('#')}`);
  },
};
