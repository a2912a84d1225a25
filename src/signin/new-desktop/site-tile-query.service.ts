import { Injectable, computed, inject, signal } from '@angular/core';
import { Device, deviceOfSite, polled } from '@core/device';
import { Polling } from '@core/polling';
import { FertilizerLoginService } from '@core/services/device-sign-in';
import { nameCache } from '@core/services/name-cache';
import { NameConfigService } from '@core/services/name-config';
import { HouseMemoriesQueryService } from '@core/services/zone-queries';
import { SiteRecord, isFertilizer, isGreenhouse } from '@core/session/site-list';
import { SiteAnswer } from './tiles';

const EVERY_MS = 120_000;

/** Asks every site how it is, each at its own pace, and keeps what it said last. */
@Injectable()
export class SiteTileQueryService {
  private readonly houses = inject(HouseMemoriesQueryService);
  private readonly machines = inject(FertilizerLoginService);
  private readonly names = inject(NameConfigService);

  private readonly rounds = signal<ReadonlyMap<SiteRecord, Polling<SiteAnswer>>>(new Map());

  readonly sites = signal<readonly SiteRecord[]>([]);
  readonly answers = signal<ReadonlyMap<SiteRecord, SiteAnswer>>(new Map());
  /** Sites whose last query failed. The rounds are long here, so one failure already marks the values as old. */
  private readonly askedInVain = signal<ReadonlySet<SiteRecord>>(new Set());
  readonly silent = computed<ReadonlySet<SiteRecord>>(() => {
    const old = [...this.rounds()].filter(([, round]) => round.isOld()).map(([site]) => site);
    return new Set([...this.askedInVain(), ...old]);
  });

  start(sites: readonly SiteRecord[]): void {
    this.stop();
    // For an unchanged list the values stay, with their age.
    if (JSON.stringify(sites) !== JSON.stringify(this.sites())) this.follow(sites);
    this.rounds().forEach((round) => round.start());
  }

  private follow(sites: readonly SiteRecord[]): void {
    // Where two records name one device, the later is the one that counts.
    const devices = [...new Map(sites.map((site) => [site.series, site])).values()];
    this.takeOver(devices);
    this.sites.set(sites);
    this.rounds.set(
      new Map(
        devices.flatMap((site) => {
          const ask = this.queryFor(site);
          return ask ? [[site, this.roundOf(site, ask)]] : [];
        }),
      ),
    );
  }

  /** Keeps the answers of sites that are still in the list, also of renamed ones. */
  private takeOver(devices: readonly SiteRecord[]): void {
    const [answers, silent] = [this.answers(), this.silent()];
    const unnamed = (site: SiteRecord) => JSON.stringify({ ...site, name: '' });
    const before = new Map([...answers.keys()].map((site) => [unnamed(site), site]));
    const known = devices.flatMap((site) => {
      const old = before.get(unnamed(site));
      return old ? [[site, old] as const] : [];
    });
    this.answers.set(new Map(known.map(([site, old]) => [site, answers.get(old)!])));
    this.askedInVain.set(new Set(known.flatMap(([site, old]) => (silent.has(old) ? site : []))));
  }

  stop(): void {
    this.rounds().forEach((round) => round.stop());
  }

  private roundOf(site: SiteRecord, ask: () => Promise<SiteAnswer>): Polling<SiteAnswer> {
    return new Polling({
      everyMs: EVERY_MS,
      ask,
      take: (answer) => {
        this.answers.update((answers) => new Map(answers).set(site, answer));
        this.askedInVain.update((silent) => new Set([...silent].filter((one) => one !== site)));
      },
      fail: () => this.askedInVain.update((silent) => new Set(silent).add(site)),
    });
  }

  /** Device pages take the names from the cache: a device is asked until it has given them once. */
  async queryDeviceSwitchNames(device: Device): Promise<void> {
    if (nameCache.read(device)) return;
    const reply = await this.names.inquiry(device);
    if (nameCache.store(device, reply)) return;
    console.log(`query name config error, return code=${device.series}^${reply}`);
  }

  /** Returns the query for a site, or undefined for a weather station, which answers none. */
  private queryFor(site: SiteRecord): (() => Promise<SiteAnswer>) | undefined {
    const device = polled(deviceOfSite(site));
    if (isGreenhouse(site.type)) return () => this.inquiryMoreDetail(device);
    if (isFertilizer(site.type)) return () => this.inquieryFertilizer(device, site.password);
    return undefined;
  }

  private async inquiryMoreDetail(device: Device): Promise<SiteAnswer> {
    const zones = await this.houses.query(device);
    this.queryDeviceSwitchNames(device).catch((failure) =>
      console.log('query name config error:', failure),
    );
    return zones;
  }

  private async inquieryFertilizer(device: Device, password: string): Promise<SiteAnswer> {
    await this.machines.query(device, password);
    return 'present';
  }
}
