import { delay } from '../delay';
import { Peer, deviceKey, forChange } from '../device';

const underWay = new Map<string, Set<Promise<unknown>>>();

/**
 * Changes go on when their page is left: whoever opens the device next must know of them. One may be a single
 * command, or a whole save with all that it reads first.
 */
export function noteChange(peer: Peer, change: Promise<unknown>): void {
  const key = deviceKey(peer);
  const changes = underWay.get(key) ?? new Set();
  underWay.set(key, changes.add(change));
  const end = () => {
    changes.delete(change);
    if (changes.size === 0) underWay.delete(key);
  };
  change.then(end, end);
}

/** Runs a change of several steps. `work` is given the device for it: none of them ends with the page. */
export function runChange<P extends Peer, T>(peer: P, work: (peer: P) => Promise<T>): Promise<T> {
  const change = work(forChange(peer));
  noteChange(peer, change);
  return change;
}

/** Whether the device, or any device, is being told something. */
export function isChanging(peer?: Peer): boolean {
  return peer ? underWay.has(deviceKey(peer)) : underWay.size > 0;
}

/** Resolves when all that the device is being told, or all devices, has been answered or given up. */
export async function changesEnded(peer?: Peer): Promise<void> {
  for (let changes; (changes = changesOf(peer)).length > 0;) {
    await Promise.allSettled(changes);
    // One may lead to the next.
    await delay(0);
  }
}

function changesOf(peer?: Peer): Promise<unknown>[] {
  const sets = peer ? [underWay.get(deviceKey(peer)) ?? []] : [...underWay.values()];
  return sets.flatMap((changes) => [...changes]);
}

declare global {
  /** For a page that shows this one in a frame: with the frame ends whatever is under way. */
  var allChangesEnded: undefined | (() => Promise<void> | undefined);
}

/** Nothing when none is under way. */
globalThis.allChangesEnded = () => (isChanging() ? changesEnded() : undefined);
