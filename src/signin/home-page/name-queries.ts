import { Device } from '@core/device';
import { nameCache } from '@core/services/name-cache';

/** This device is not there to be asked: enough to know once in a browser session. */
const missingKey = ({ usercode, series }: Device) =>
  `HOME_PAGE_NAME_CONFIG_MISSING_${encodeURIComponent(`${usercode}|${series}`)}`;

/** Asks controllers for their names, each until it has given them. */
export class NameQueries {
  private pending = new Set<string>();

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
    void this.query(device, this.pending);
  }

  /** The caller cancels what runs. */
  clear(): void {
    this.pending = new Set();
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
  }

  private failed(device: Device, text: string, failure: unknown): void {
    if (/no such machine/i.test(String(failure))) sessionStorage.setItem(missingKey(device), '1');
    console.log(text, failure);
  }
}
