import { Device } from '@core/device';
import { nameCache } from '@core/services/name-cache';

const AT_A_TIME = 2;

/** This device is not there to be asked: enough to know once in a browser session. */
const missingKey = ({ usercode, series }: Device) =>
  `HOME_PAGE_NAME_CONFIG_MISSING_${encodeURIComponent(`${usercode}|${series}`)}`;

/** Asks controllers for their names, two at a time, so that the readings come first. */
export class NameQueries {
  private queue: Device[] = [];
  private pending = new Set<string>();
  private running = 0;

  constructor(
    private readonly ask: (device: Device) => Promise<string>,
    private readonly learned: (device: Device) => void,
  ) {}

  enqueue(device: Device): void {
    if (nameCache.read(device)) {
      sessionStorage.removeItem(missingKey(device));
      return;
    }
    const isMissing = sessionStorage.getItem(missingKey(device)) === '1';
    if (isMissing || this.pending.has(device.series)) return;
    this.pending.add(device.series);
    this.queue.push(device);
    this.next();
  }

  /** Drops what waits; the caller cancels what runs. */
  clear(): void {
    this.queue = [];
    this.pending = new Set();
  }

  private next(): void {
    while (this.running < AT_A_TIME) {
      const device = this.queue.shift();
      if (!device) return;
      this.running++;
      void this.query(device, this.pending);
    }
  }

  private async query(device: Device, pending: Set<string>): Promise<void> {
    try {
      const reply = await this.ask(device);
      if (nameCache.store(device, reply)) this.learned(device);
      else this.failed(device, 'query name config error,return code=', reply);
    } catch (failure) {
      this.failed(device, 'query name config error:', failure);
    }
    pending.delete(device.series);
    this.running--;
    this.next();
  }

  private failed(device: Device, text: string, failure: unknown): void {
    if (/no such machine/i.test(String(failure))) sessionStorage.setItem(missingKey(device), '1');
    console.log(text, failure);
  }
}
