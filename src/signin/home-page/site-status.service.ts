import { Injectable, computed, inject, signal } from '@angular/core';
import { delay } from '@core/delay';
import { CLOUD, Device, deviceOf, deviceOfSite, polled } from '@core/device';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Latest, Polling } from '@core/polling';
import { DeviceAuthService, FertilizerLoginService } from '@core/services/device-sign-in';
import { nameCache } from '@core/services/name-cache';
import { NameConfigService } from '@core/services/name-config';
import { HouseMemoriesQueryService } from '@core/services/zone-queries';
import { CredentialStore } from '@core/session/credential-store';
import { writeServer } from '@core/session/last-device';
import { SiteRecord, isGreenhouse, readSiteList } from '@core/session/site-list';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { buildCurtainItems } from '../curtain-cells';
import { HouseBatchStatusQueryService } from './house-batch-status-query.service';
import { NameQueries } from './name-queries';
import {
  SitePlace,
  SiteStatusItem,
  asOld,
  errorCard,
  errorKey,
  inOrder,
  machineCard,
  putCards,
  readBatch,
  zoneCard,
} from './site-cards';

const EVERY_MS = 15_000;

/** Cards of machines wait at most so long for the greenhouses, which may bring any number of cards above them. */
const HOUSES_MS = 5000;

/** A site of the home page, with the way to its device. */
interface HomeSite extends SiteRecord {
  device: Device;
}

const isMachine = (site: SiteRecord) => site.type === '1';

/** One query about one site or several, asked again and again. */
interface SiteQuery<T> {
  ask: (group: string) => Promise<T>;
  take: (reply: T) => void;
  fail: (failure: unknown) => void;
}

interface SitePolling {
  /** As the user's list has them. */
  readonly key: string;
  readonly sites: readonly HomeSite[];
  readonly polling: Pick<Polling<unknown>, 'isOld' | 'refresh' | 'stop'>;
}

/** A local controller has not told its names: until it does, none of its zones is shown. */
class NoNames extends Error {}

/** Keeps the home page's cards current while the page is on screen. */
@Injectable()
export class SiteStatusService {
  private readonly transport = inject(TransportService);
  private readonly batch = inject(HouseBatchStatusQueryService);
  private readonly zones = inject(HouseMemoriesQueryService);
  private readonly machines = inject(FertilizerLoginService);
  private readonly auth = inject(DeviceAuthService);
  private readonly nameConfig = inject(NameConfigService);
  private readonly credentials = inject(CredentialStore);
  private readonly message = inject(AlertToastPresenter);

  readonly sites = signal<readonly HomeSite[]>([]);
  private readonly held = signal<readonly SiteStatusItem[]>([]);
  private readonly awaitsHouses = signal(false);
  /** False until the first cards are shown. New cards are sorted until then, and come last afterwards. */
  private readonly isShown = computed(() =>
    this.held().some(
      (card) => card.com_status && (isGreenhouse(card.uitype) || !this.awaitsHouses()),
    ),
  );
  /** The cards to show. Those of sites that have long been silent are marked as old. */
  readonly cards = computed(() => {
    if (!this.isShown()) return [];
    const polls = this.polls().filter(({ polling }) => polling.isOld());
    const old = new Set(polls.flatMap(({ sites }) => sites).map(({ series }) => series));
    return this.held().map((card) => (old.has(card.serias) ? asOld(card) : card));
  });

  private readonly words = textsOf(common);
  private readonly showing = new Latest();
  private readonly names = new NameQueries(
    (device) => this.queryNames(device),
    (device) => this.nameCurtains(device),
  );
  private places = new Map<string, SitePlace>();
  private readonly polls = signal<readonly SitePolling[]>([]);
  /** Sites that the user has asked for and that have not answered yet. */
  private readonly awaited = signal<ReadonlySet<HomeSite>>(new Set());
  readonly loading = computed(() => {
    const total = this.polls().flatMap(({ sites }) => sites).length;
    const open = this.awaited().size;
    return open > 0 ? { completed: total - open, total } : undefined;
  });

  /** The page comes on screen. */
  async start(query: Device): Promise<void> {
    this.stop();
    const isCurrent = this.showing.next();
    void delay(HOUSES_MS).then(() => isCurrent() && this.awaitsHouses.set(false));
    if (query.local) {
      // On the local network a device goes by no series.
      const { address, usercode, name } = query;
      const type = query.kind === 'machine' ? '1' : '0';
      const device = deviceOf({ address, usercode, name, type }, true);
      writeServer(device);
      const password = await this.credentials.get('pwd').catch(() => undefined);
      if (isCurrent()) this.follow([localSite(device, password)]);
      return;
    }
    writeServer(query);
    const houses = await this.credentials.get('houses').catch(() => undefined);
    if (!isCurrent()) return;
    this.follow(
      readSiteList(houses ?? '').map((site) => ({ ...site, device: deviceOfSite(site) })),
    );
    for (const { type, device } of this.sites()) {
      if (isGreenhouse(type)) this.names.enqueue(device);
    }
  }

  /** The page goes off screen: nothing is sent any more, and no late reply is taken. */
  stop(): void {
    this.showing.cancel();
    this.names.clear();
    this.polls().forEach(({ polling }) => polling.stop());
    this.awaited.set(new Set());
    this.transport.endQueries();
  }

  /** Asks all sites at once, with the progress shown. */
  refresh(): void {
    this.transport.wakeSilentSites();
    this.awaited.set(new Set(this.polls().flatMap(({ sites }) => sites)));
    this.polls().forEach(({ polling }) => polling.refresh());
  }

  private follow(sites: readonly HomeSite[]): void {
    this.sites.set(sites);
    this.places = new Map(sites.map((site, index) => [site.series, { ...site, index }]));
    // Where two records name one device, the later is the one that counts.
    const devices = [...new Map(sites.map((site) => [site.series, site])).values()];
    const greenhouses = devices.filter((site) => isGreenhouse(site.type));
    const [first] = greenhouses;
    this.awaitsHouses.set(!!first);
    this.begin(devices.filter(isMachine));
    const fresh = [
      ...(first ? [first.device.local ? this.localHouse(first) : this.allHouses(greenhouses)] : []),
      ...devices.filter(isMachine).map((site) => this.machine(site)),
    ];
    // Unchanged sites keep their polling of the last visit, which knows how old the readings are.
    const known = new Map(this.polls().map((polling) => [polling.key, polling]));
    this.polls.set(fresh.map((polling) => known.get(polling.key) ?? polling));
    this.refresh();
  }

  /** Puts the cards of the last visit into the order of the user's list, with a place for each machine. */
  private begin(machines: readonly HomeSite[]): void {
    const cards = this.held().flatMap((card) => {
      const place = this.places.get(card.serias);
      return place ? [{ ...card, index: place.index }] : [];
    });
    const known = new Set(cards.map((card) => card.serias));
    const added = machines
      .filter(({ series }) => !known.has(series))
      .map((site) => machineCard(this.placeOf(site), '', ''));
    this.held.set(inOrder([...cards, ...added]));
  }

  /** The cloud answers for all greenhouses at once. When it fails, the last readings stay. */
  private allHouses(sites: readonly HomeSite[]): SitePolling {
    return this.pollingOf(sites, {
      // The query is not marked as polled: it serves all greenhouses, so it gives way to no other.
      ask: (group) => this.batch.query(CLOUD, sites, group),
      take: (reply) => {
        const zones = readBatch(reply);
        const cards = sites.flatMap((site) => {
          const names = relayNames(site.device);
          return zones
            .filter(({ series }) => series === site.series)
            .map((zone) => zoneCard(this.placeOf(site), zone, names, this.words));
        });
        const told = new Set(cards.map((card) => card.serias));
        const silent = sites.filter(({ series }) => !told.has(series));
        this.markOld(silent);
        this.put([...cards, ...this.silentCards(silent)], [...told].map(errorKey));
      },
      fail: (failure) => {
        this.markSilent(sites);
        console.log('查询异常:', failure);
      },
    });
  }

  private localHouse(site: HomeSite): SitePolling {
    const { device, series } = site;
    let hasNames = false;
    let isTold = false;
    return this.pollingOf([site], {
      ask: async (group) => {
        hasNames ||= await this.learnNames(device);
        return this.zones.query(device, { group });
      },
      take: (zones) => {
        if (zones.length === 0) return this.markSilent([site]);
        const names = relayNames(device);
        const cards = zones.map(({ manual, ...zone }) =>
          zoneCard(this.placeOf(site), { ...zone, mode: manual ? '1' : '0' }, names, this.words),
        );
        this.put(cards, [errorKey(series)]);
      },
      fail: (failure) => {
        this.markOld([site]);
        this.put([errorCard(this.placeOf(site))]);
        if (!(failure instanceof NoNames)) return;
        if (isTold) console.log('查询设备名称配置错误:', failure.message);
        else void this.message.toast(`查询设备名称配置错误:\n${failure.message}`);
        isTold = true;
      },
    });
  }

  private async learnNames(device: Device): Promise<true> {
    const reply = await this.queryNames(device).catch(failureText);
    if (!nameCache.store(device, reply)) throw new NoNames(reply);
    return true;
  }

  /** A machine that answers is there. Its card and its failure take each other's place. */
  private machine(site: HomeSite): SitePolling {
    const { series, password } = site;
    const device = polled(site.device);
    return this.pollingOf([site], {
      ask: async (group) => {
        if (!this.auth.checkDeviceAuth(device)) {
          await this.auth.loginDeviceWithUser(device, 'machine', password, group);
        }
        return this.machines.query(device, password, { group });
      },
      take: ({ fertilizerType }) => {
        const card = machineCard(this.placeOf(site), fertilizerType, this.words.online);
        this.put([card], [errorKey(series)]);
      },
      fail: () => this.put([errorCard(this.placeOf(site))], [series]),
    });
  }

  private pollingOf<T>(sites: readonly HomeSite[], { ask, take, fail }: SiteQuery<T>): SitePolling {
    const group = `home-page-${sites[0]?.series}`;
    const settled = () =>
      this.awaited.update((open) => new Set([...open].filter((site) => !sites.includes(site))));
    const polling = new Polling<T>({
      everyMs: EVERY_MS,
      ask: () => {
        // An older query of the same site would hold up this one.
        this.transport.cancelRequestGroup(group);
        return ask(group);
      },
      take: (reply) => {
        settled();
        take(reply);
      },
      fail: (failure) => {
        settled();
        fail(failure);
      },
    });
    return { polling, sites, key: JSON.stringify(sites) };
  }

  private put(changed: readonly SiteStatusItem[], removed: readonly string[] = []): void {
    const cards = putCards(this.held(), changed, removed);
    this.held.set(this.isShown() ? cards : inOrder(cards));
  }

  /** Marks the cards of sites that did not answer as old, and gives those without a card one that says so. */
  private markSilent(sites: readonly HomeSite[]): void {
    this.markOld(sites);
    this.put(this.silentCards(sites));
  }

  /** Returns a card that says "no answer" for each site that has no card yet. */
  private silentCards(sites: readonly HomeSite[]): SiteStatusItem[] {
    const known = new Set(this.held().map((card) => card.serias));
    return sites
      .filter(({ series }) => !known.has(series))
      .map((site) => errorCard(this.placeOf(site), this.words.noAnswer));
  }

  private markOld(sites: readonly HomeSite[]): void {
    const silent = new Set(sites.map(({ series }) => series));
    this.held.update((cards) =>
      cards.map((card) => (silent.has(card.serias) ? asOld(card) : card)),
    );
  }

  private placeOf(site: SiteRecord): SitePlace {
    return this.places.get(site.series) ?? { ...site, index: 0 };
  }

  private queryNames(device: Device): Promise<string> {
    return this.nameConfig.inquiry(polled(device));
  }

  private nameCurtains(device: Device): void {
    const names = relayNames(device);
    this.held.update((cards) =>
      cards.map((card) =>
        card.serias === device.series && card.curtains.length > 0
          ? { ...card, curtains: buildCurtainItems(names, card.positions) }
          : card,
      ),
    );
  }
}

function relayNames(device: Device): readonly string[] {
  return nameCache.read(device)?.relays ?? [];
}

function localSite(device: Device, password = ''): HomeSite {
  const { series, address, usercode: user, name, type } = device;
  return { series, address, user, password, name, type, fertilizer: '', video: '', device };
}
