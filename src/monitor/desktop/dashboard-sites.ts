import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { Refusal } from '@core/failure';
import { Device, deviceOfSite, polled } from '@core/device';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Latest, Polling } from '@core/polling';
import { DeviceAuthService, FertilizerLoginService } from '@core/services/device-sign-in';
import { HouseMemoriesQueryService } from '@core/services/zone-queries';
import { CredentialStore } from '@core/session/credential-store';
import { isFertilizer } from '@core/session/site-list';
import { DashboardSite, isAsked, listLines, readDashboardSites, zoneEntry } from './sites';

type SiteAnswer = Partial<DashboardSite>;

export const POLL_MS = 15_000;

/** A site that refused its user is signed in to again after so many polls. */
const AFTER_REFUSAL = 100;

/** The user's sites and what they last answered. Each is polled on its own: a silent one holds up none. */
@Injectable()
export class DashboardSites {
  private readonly credentials = inject(CredentialStore);
  private readonly dac = inject(DeviceAuthService);
  private readonly qdmem = inject(HouseMemoriesQueryService);
  private readonly logfertilizer = inject(FertilizerLoginService);
  private readonly uis = textsOf(common);

  private houses?: string;
  /** By series. */
  private polls = new Map<string, Polling<SiteAnswer>>();
  private readonly showings = new Latest();

  private readonly answers = signal<readonly DashboardSite[]>([]);
  readonly sites = computed(() =>
    this.answers().map((site) => {
      const isOld = this.polls.get(site.series)?.isOld() ?? false;
      return isOld === site.isOld ? site : { ...site, isOld };
    }),
  );
  readonly operate_string = signal('');
  readonly dev_show = computed(() => this.sites().flatMap((site) => listLines(site, this.uis)));

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stop());
  }

  /** The page comes on screen. What is known of the sites stays, unless the list has changed. */
  async start(): Promise<void> {
    this.stop();
    const isCurrent = this.showings.next();
    const houses = (await this.credentials.get('houses')) ?? '';
    if (!isCurrent()) return;
    if (houses !== this.houses) this.take(houses);
    this.polls.forEach((polling) => polling.start());
  }

  private take(houses: string): void {
    this.houses = houses;
    const { sites, operate_string } = readDashboardSites(houses);
    this.operate_string.set(operate_string);
    // Of two records for one device the later one counts, and takes the other's place here.
    this.polls = new Map(
      sites.flatMap((site, index) =>
        isAsked(site) ? [[site.series, this.pollingOf(site, index)]] : [],
      ),
    );
    this.answers.set(sites);
  }

  /** Asks a site now instead of when its turn comes. */
  refresh(series: string): void {
    this.polls.get(series)?.refresh();
  }

  /** The page goes off screen. */
  stop(): void {
    this.showings.cancel();
    this.polls.forEach((polling) => polling.stop());
  }

  private pollingOf(site: DashboardSite, index: number): Polling<SiteAnswer> {
    const device = polled(deviceOfSite(site));
    const kind = isFertilizer(site.type) ? 'machine' : 'greenhouse';
    let pollsToSkip = 0;
    return new Polling({
      everyMs: POLL_MS,
      ask: async () => {
        if (!this.dac.checkDeviceAuth(device)) {
          if (pollsToSkip-- > 0) throw 'not signed in';
          await this.dac.loginDeviceWithUser(device, kind, site.password).catch((failure) => {
            pollsToSkip = failure instanceof Refusal ? AFTER_REFUSAL - 1 : 0;
            throw failure;
          });
        }
        return kind === 'machine'
          ? this.askMachine(device, site.password)
          : this.askGreenhouse(device);
      },
      take: (answer) => this.update(index, { ...answer, com_status: '0' }),
    });
  }

  private async askGreenhouse(device: Device): Promise<SiteAnswer> {
    const zones = await this.qdmem.query(device);
    return { item: zones.map((zone) => zoneEntry(zone, this.uis)) };
  }

  /** Any answer to a sign-in shows that the machine is there. */
  private async askMachine(device: Device, password: string): Promise<SiteAnswer> {
    await this.logfertilizer.query(device, password);
    return {};
  }

  private update(index: number, change: SiteAnswer): void {
    this.answers.update((sites) =>
      sites.map((site, i) => (i === index ? { ...site, ...change } : site)),
    );
  }
}
