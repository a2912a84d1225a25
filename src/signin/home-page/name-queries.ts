import { nameCache } from '@core/services/name-cache';
import { SiteRecord } from '@core/session/site-list';

const AT_A_TIME = 2;

/** This device is not there to be asked: enough to know once in a browser session. */
const missingKey = (site: SiteRecord) =>
  `HOME_PAGE_NAME_CONFIG_MISSING_${encodeURIComponent(`${site.user}|${site.series}`)}`;

/** Asks controllers for their names, two at a time, so that the readings come first. */
export class NameQueries {
  private queue: SiteRecord[] = [];
  private pending = new Set<string>();
  private running = 0;

  constructor(
    private readonly ask: (site: SiteRecord) => Promise<string>,
    private readonly learned: (series: string) => void,
  ) {}

  enqueue(site: SiteRecord): void {
    if (nameCache.read(site.series)) {
      sessionStorage.removeItem(missingKey(site));
      return;
    }
    if (sessionStorage.getItem(missingKey(site)) === '1' || this.pending.has(site.series)) return;
    this.pending.add(site.series);
    this.queue.push(site);
    this.next();
  }

  /** Drops what waits; the caller cancels what runs. */
  clear(): void {
    this.queue = [];
    this.pending = new Set();
  }

  private next(): void {
    while (this.running < AT_A_TIME) {
      const site = this.queue.shift();
      if (!site) return;
      this.running++;
      void this.query(site, this.pending);
    }
  }

  private async query(site: SiteRecord, pending: Set<string>): Promise<void> {
    try {
      const reply = await this.ask(site);
      if (nameCache.store(site.series, reply)) this.learned(site.series);
      else this.failed(site, 'query name config error,return code=', reply);
    } catch (failure) {
      this.failed(site, 'query name config error:', failure);
    }
    pending.delete(site.series);
    this.running--;
    this.next();
  }

  private failed(site: SiteRecord, text: string, failure: unknown): void {
    if (/no such machine/i.test(String(failure))) sessionStorage.setItem(missingKey(site), '1');
    console.log(text, failure);
  }
}
