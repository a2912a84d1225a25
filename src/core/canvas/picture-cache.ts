import { delay } from '../delay';
import { AnimatedPicture, loadAnimatedPicture } from './animated-picture';

export type Picture = HTMLImageElement | AnimatedPicture;

/** After this time the next address is tried. A picture that comes later is taken all the same. */
const PATIENCE_MS = 1000;
const RETRY_AFTER_MS = 250;
/**
 * How long a missing picture is not asked for again. Screens name pictures that nobody ever drew, and each
 * redraw would ask for them.
 */
const MISSING_FOR_MS = 60_000;

/** Pictures by address, each asked for once and shared by all screens of a page. */
export class PictureCache {
  private readonly arrived = new Map<string, Picture>();
  private readonly pending = new Map<string, Promise<boolean>>();
  private readonly missedAt = new Map<string, number>();
  private readonly listeners = new Set<() => void>();

  /** Returns the picture of the first address that has one. */
  get(addresses: readonly string[]): Picture | undefined {
    const address = addresses.find((candidate) => this.arrived.has(candidate));
    return address === undefined ? undefined : this.arrived.get(address);
  }

  /** Tries the addresses in their order, twice, until one brings its picture. */
  async load(addresses: readonly string[]): Promise<void> {
    const key = addresses.join(' ');
    const missedAt = this.missedAt.get(key) ?? -Infinity;
    if (this.get(addresses) || Date.now() - missedAt < MISSING_FOR_MS) return;
    for (const address of addresses) if (await this.request(address)) return;
    await delay(RETRY_AFTER_MS);
    for (const address of addresses) if (await this.request(address)) return;
    this.missedAt.set(key, Date.now());
  }

  /** Calls the listener for each picture that arrives. Returns a function that removes the listener. */
  onArrival(listener: () => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private request(address: string): Promise<boolean> {
    if (this.arrived.has(address)) return Promise.resolve(true);
    let pending = this.pending.get(address);
    if (!pending) {
      pending = this.fetch(address).finally(() => this.pending.delete(address));
      this.pending.set(address, pending);
    }
    // The app's own pictures come from the app's server: on a slow line no other address would be faster.
    if (address.startsWith('assets/')) return pending;
    return Promise.race([pending, delay(PATIENCE_MS).then(() => false)]);
  }

  /** A device may let the app show its pictures but not read them. A GIF then stands still. */
  private async fetch(address: string): Promise<boolean> {
    try {
      const picture = await (address.endsWith('.gif')
        ? loadAnimatedPicture(address).catch(() => loadImage(address))
        : loadImage(address));
      this.arrived.set(address, picture);
      this.listeners.forEach((listener) => listener());
      return true;
    } catch {
      return false;
    }
  }
}

function loadImage(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = reject;
    image.src = address;
  });
}
