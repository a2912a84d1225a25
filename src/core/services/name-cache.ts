import { Peer, deviceKey } from '../device';
import { ControllerNames, isUnnamed, readNameReply } from './name-config';

const key = (controller: Peer) => `CFG${deviceKey(controller)}`;

/**
 * A series and the whole name reply of its controller, as caches and frames hold them. One without names counts
 * for nothing: by now the controller may have got some.
 */
export function readKeptNames(text: string): ControllerNames | undefined {
  const [, ...reply] = text.split('^');
  const names = readNameReply(reply.join('^').slice(1));
  return names && !isUnnamed(names) ? names : undefined;
}

/** Controllers' names as they answered last, shared by all pages: a controller is asked until it has told some. */
export const nameCache = {
  read(controller: Peer): ControllerNames | undefined {
    return readKeptNames(localStorage.getItem(key(controller)) ?? '');
  },

  /** Keeps a whole name reply; false when it brings no names. */
  store(controller: Peer, reply: string): boolean {
    if (!readNameReply(reply.slice(1))) return false;
    localStorage.setItem(key(controller), `${controller.series}^${reply}`);
    return true;
  },

  /** After a renaming: what is kept becomes what the controller would answer now. */
  renew(controller: Peer, { relays, devices }: ControllerNames): void {
    if (!nameCache.read(controller)) return;
    nameCache.store(controller, `S00^${relays.join('#')}^${devices.join('#')}`);
  },
};
