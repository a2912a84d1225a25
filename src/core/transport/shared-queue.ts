import { outerWindow } from '../outermost';
import { CloudQueue, RANK } from './cloud-queue';
import { HttpError, PendingRequest } from './http';

/** Panels are pages of this app in frames, and newer than the page around them if that runs for weeks. */
type Queue = Pick<CloudQueue, 'send' | 'wake'>;
type OuterQueue = Pick<Queue, 'send'> & Partial<Queue>;
type QueueKeeper = Window & { cloudQueue?: OuterQueue };

/** The same connections serve a page and its panels, so they share the outermost page's queue. */
const outerQueue = () => (outerWindow() as QueueKeeper | undefined)?.cloudQueue;

/** In a panel: the outer page sends, so a command goes on when the panel closes. Its queries end. */
function panelQueue(outer: OuterQueue): Queue {
  const queries = new Set<Pick<PendingRequest, 'abort'>>();
  addEventListener('pagehide', () => queries.forEach((query) => query.abort()));
  return {
    wake: () => outer.wake?.(),
    send(site, rank, request) {
      const sent = outer.send(site, rank, request);
      if (rank !== RANK.command) queries.add(sent);
      const answer = sent.answer
        // The outer page's errors are of a class of its own.
        .catch(({ failure, status, headers }: HttpError) => {
          throw new HttpError(failure, status, headers);
        })
        .finally(() => queries.delete(sent));
      return { answer, abort: (failure) => sent.abort(failure) };
    },
  };
}

let queue: Queue | undefined;

/** Through which all messages to the cloud leave. */
export function cloudQueue(): Queue {
  if (queue) return queue;
  const outer = outerQueue();
  queue = outer ? panelQueue(outer) : new CloudQueue();
  if (!outer) (window as QueueKeeper).cloudQueue = queue;
  // Who looks again asks all sites anew, so this has to come first.
  for (const event of ['visibilitychange', 'online']) {
    addEventListener(event, () => queue?.wake(), { capture: true });
  }
  return queue;
}
