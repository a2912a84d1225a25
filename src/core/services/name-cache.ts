import { Peer, deviceKey } from '../device';
import { ControllerNames, readNameReply } from './name-config';

const key = (controller: Peer) => `CFG${deviceKey(controller)}`;

/** A series and the whole name reply of its controller, as caches and frames hold them. */
export function readKeptNames(text: string): ControllerNames | undefined {
  const [, ...reply] = text.split('^');
  return readNameReply(reply.join('^').slice(1));
}

/** Controllers' names as they answered last, shared by all pages: a controller is asked only once. */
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
