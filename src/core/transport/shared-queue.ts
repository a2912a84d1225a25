import { outerWindow } from '../outermost';
import { CloudQueue, RANK } from './cloud-queue';
import { HttpError, PendingRequest } from './http';

type Queue = Pick<CloudQueue, 'send' | 'wake'>;

/**
 * The queue of the page around a panel, which is a page of this app in a frame. The outer page may have been
 * open for weeks, and its older queue may lack newer methods.
 */
type OuterQueue = Pick<Queue, 'send'> & Partial<Queue>;

type QueueKeeper = Window & { cloudQueue?: OuterQueue };

/** A page and its panels share the browser's connections, so they also share the outermost page's queue. */
const outerQueue = () => (outerWindow() as QueueKeeper | undefined)?.cloudQueue;

/** Lets the outer page send a panel's messages: when the panel closes, its commands go on and its queries end. */
function panelQueue(outer: OuterQueue): Queue {
  const queries = new Set<Pick<PendingRequest, 'abort'>>();
  addEventListener('pagehide', () => queries.forEach((query) => query.abort()));
  return {
    wake: () => outer.wake?.(),
    send(site, rank, request) {
      const sent = outer.send(site, rank, request);
      if (rank !== RANK.command) queries.add(sent);
      const answer = sent.answer
        // The outer page has its own HttpError class, of which `instanceof` knows nothing here.
        .catch(({ failure, status, headers }: HttpError) => {
          throw new HttpError(failure, status, headers);
        })
        .finally(() => queries.delete(sent));
      return { answer, abort: (failure) => sent.abort(failure) };
    },
  };
}

let queue: Queue | undefined;

/** Returns the queue through which all messages to the cloud leave. */
export function cloudQueue(): Queue {
  if (queue) return queue;
  const outer = outerQueue();
  queue = outer ? panelQueue(outer) : new CloudQueue();
  if (!outer) (window as QueueKeeper).cloudQueue = queue;
  // On these events pages poll their sites again. The queue has to be woken before them, hence `capture`.
  for (const event of ['visibilitychange', 'online']) {
    addEventListener(event, () => queue?.wake(), { capture: true });
  }
  return queue;
}
