import { delay } from '../delay';
import { Peer, deviceKey, forChange } from '../device';

const underWay = new Map<string, Set<Promise<unknown>>>();

/**
 * Notes that the device is being changed. Changes go on when their page is left, and the next page of the device
 * has to know of them. `change` may be a single command, or a whole save with all that it reads first.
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

/** Runs a change of several steps. With the device that `work` is given, no step ends when the page is left. */
export function runChange<P extends Peer, T>(peer: P, work: (peer: P) => Promise<T>): Promise<T> {
  const change = work(forChange(peer));
  noteChange(peer, change);
  return change;
}

/** Returns whether a change of the device is under way; without `peer`, of any device. */
export function isChanging(peer?: Peer): boolean {
  return peer ? underWay.has(deviceKey(peer)) : underWay.size > 0;
}

/** Resolves when no change of the device is under way any more; without `peer`, of any device. */
export async function changesEnded(peer?: Peer): Promise<void> {
  for (let changes; (changes = changesOf(peer)).length > 0;) {
    await Promise.allSettled(changes);
    // A change that has just ended may start another one.
    await delay(0);
  }
}

function changesOf(peer?: Peer): Promise<unknown>[] {
  const sets = peer ? [underWay.get(deviceKey(peer)) ?? []] : [...underWay.values()];
  return sets.flatMap((changes) => [...changes]);
}

declare global {
  /**
   * Resolves when no change is under way in this window any more; returns undefined when none is. A page around
   * this one asks before it removes the frame, because that would cut the changes off.
   */
  var allChangesEnded: undefined | (() => Promise<void> | undefined);
}

globalThis.allChangesEnded = () => (isChanging() ? changesEnded() : undefined);
