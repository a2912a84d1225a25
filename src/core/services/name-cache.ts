import { ControllerNames, readNameReply } from './name-config';

/** The device of the local network goes by no series of its own. */
const LOCAL_DEVICE = '10000000';

const key = (series: string) => `CFG${series || LOCAL_DEVICE}`;

/** A series and the whole name reply of its controller, as caches and frames hold them. */
export function readKeptNames(text: string): ControllerNames | undefined {
  const [, ...reply] = text.split('^');
  return readNameReply(reply.join('^').slice(1));
}

/** Controllers' names as they answered last, shared by all pages: a controller is asked only once. */
export const nameCache = {
  read(series: string): ControllerNames | undefined {
    return readKeptNames(localStorage.getItem(key(series)) ?? '');
  },

  /** Keeps a whole name reply; false when it brings no names. */
  store(series: string, reply: string): boolean {
    if (!readNameReply(reply.slice(1))) return false;
    localStorage.setItem(key(series), `${series}^${reply}`);
    return true;
  },
};
