import { Peer, deviceKey } from '../device';

const underWay = new Map<string, Set<Promise<unknown>>>();

/** Commands go on when their page is left: whoever opens the device next must know of them. */
export function noteChange(peer: Peer, answer: Promise<unknown>): void {
  const key = deviceKey(peer);
  const changes = underWay.get(key) ?? new Set();
  underWay.set(key, changes.add(answer));
  const end = () => {
    changes.delete(answer);
    if (changes.size === 0) underWay.delete(key);
  };
  answer.then(end, end);
}

/** Resolves when all that the device is being told now has been answered or given up. */
export function changesUnderWay(peer: Peer): Promise<unknown> | undefined {
  const changes = underWay.get(deviceKey(peer));
  return changes && Promise.allSettled(changes);
}
