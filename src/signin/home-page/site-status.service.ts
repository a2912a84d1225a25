import { Injectable, inject, signal } from '@angular/core';
import { CLOUD, Device, Peer, deviceOf, deviceOfSite, polled } from '@core/device';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { DeviceAuthService, FertilizerLoginService } from '@core/services/device-sign-in';
import { nameCache } from '@core/services/name-cache';
import { NameConfigService } from '@core/services/name-config';
import { HouseMemoriesQueryService } from '@core/services/zone-queries';
import { CredentialStore } from '@core/session/credential-store';
import { writeServer } from '@core/session/last-device';
import { SiteRecord, isGreenhouse, readSiteList } from '@core/session/site-list';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { buildCurtainItems } from '../curtain-cells';
import { HouseBatchStatusQueryService } from './house-batch-status-query.service';
import { NameQueries } from './name-queries';
import {
  SitePlace,
  SiteStatusItem,
  asOld,
  errorCard,
  errorKey,
  machineCard,
  putCards,
  readBatch,
  zoneCard,
} from './site-cards';
import { Round, StatusRounds } from './status-rounds';

const REFRESH_INTERVAL_MS = 15_000;
const REQUEST_GROUP = 'home-page';

/** A site of the home page, with the way to its device. */
export interface HomeSite extends SiteRecord {
  device: Device;
}

const isMachine = (site: SiteRecord) => site.type === '1';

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
  readonly cards = signal<readonly SiteStatusItem[]>([]);

  private readonly words = textsOf(common);
  private readonly showing = new Latest();
  private readonly rounds = new StatusRounds((group) => this.transport.cancelRequestGroup(group));
  readonly loading = this.rounds.loading.asReadonly();
  private readonly names = new NameQueries(
    (device) => this.queryNames(device),
    (device) => this.nameCurtains(device),
  );
  private places = new Map<string, SitePlace>();
  private isLocal = false;
  /** By series. A machine that takes its time is not asked anew meanwhile. */
  private readonly machineQuestions = new Map<string, Promise<void>>();
  private timer?: ReturnType<typeof setTimeout>;

  /** The page comes on screen. */
  async start(query: Device): Promise<void> {
    this.stop();
    const isCurrent = this.showing.next();
    this.isLocal = query.local;
    if (!query.local) {
      writeServer(query);
      const houses = await this.credentials.get('houses').catch(() => undefined);
      if (!isCurrent()) return;
      this.take(
        readSiteList(houses ?? '').map((site) => ({ ...site, device: deviceOfSite(site) })),
      );
      for (const { type, device } of this.sites()) {
        if (isGreenhouse(type)) this.names.enqueue(device);
      }
      this.startRounds();
      return;
    }
    // On the local network a device goes by no series.
    const { address, usercode, name } = query;
    const type = query.kind === 'machine' ? '1' : '0';
    const device = deviceOf({ address, usercode, name, type }, true);
    writeServer(device);
    if (type === '1') {
      const password = await this.credentials.get('pwd').catch(() => undefined);
      if (!isCurrent()) return;
      this.take([localSite(device, password)]);
      this.startRounds();
    } else {
      this.take([localSite(device)]);
      await this.reachLocalHouse(device, isCurrent, true);
    }
  }

  /** The page goes off screen: nothing is sent any more, and no late reply is taken. */
  stop(): void {
    this.showing.cancel();
    clearTimeout(this.timer);
    this.names.clear();
    this.rounds.cancelAll();
    this.machineQuestions.clear();
    this.transport.cancelRequestGroup(REQUEST_GROUP);
  }

  /** A round at once, with its progress shown. */
  async refresh(withProgress = true): Promise<void> {
    const sites = this.sites();
    const greenhouses = sites.filter((site) => isGreenhouse(site.type));
    const machines = sites.filter(isMachine);
    const total = withProgress ? greenhouses.length + machines.length : 0;
    await this.rounds.run(
      (round) =>
        Promise.all([
          this.isLocal
            ? this.askLocalHouse(round, greenhouses)
            : this.askGreenhouses(round, greenhouses, withProgress ? CLOUD : polled(CLOUD)),
          this.askMachines(round, machines),
        ]),
      total,
    );
  }

  private startRounds(): void {
    const again = () => {
      this.timer = setTimeout(again, REFRESH_INTERVAL_MS);
      void this.refresh(false);
    };
    this.timer = setTimeout(again, REFRESH_INTERVAL_MS);
    void this.refresh();
  }

  /** A local controller is asked for its names first: until it gives them, there is nothing to show. */
  private async reachLocalHouse(
    device: Device,
    isCurrent: () => boolean,
    isFirst: boolean,
  ): Promise<void> {
    const reply = await this.queryNames(device).catch(failureText);
    if (!isCurrent()) return;
    if (nameCache.store(device, reply)) {
      this.startRounds();
      return;
    }
    if (isFirst) void this.message.toast(`查询设备名称配置错误:\n${reply}`);
    else console.log('查询设备名称配置错误:', reply);
    this.timer = setTimeout(
      () => void this.reachLocalHouse(device, isCurrent, false),
      REFRESH_INTERVAL_MS,
    );
  }

  private take(sites: HomeSite[]): void {
    this.sites.set(sites);
    this.places = new Map(sites.map((site, index) => [site.series, { ...site, index }]));
    this.cards.update((cards) => cards.filter((card) => this.places.has(card.serias)));
  }

  /** The cloud answers for all greenhouses at once. When it fails, the last readings stay. */
  private async askGreenhouses(
    round: Round,
    sites: readonly HomeSite[],
    cloud: Peer,
  ): Promise<void> {
    if (sites.length === 0) return;
    const counts = new Map(sites.map(({ series }) => [series, round.ask(series)]));
    try {
      const reply = await this.batch.query(cloud, sites, round.group);
      const zones = readBatch(reply).filter(({ series }) => counts.get(series)?.());
      const told = new Set(zones.map(({ series }) => series));
      this.markSilent(sites.filter(({ series }) => counts.get(series)?.() && !told.has(series)));
      const names = new Map(sites.map(({ series, device }) => [series, relayNames(device)]));
      this.put(
        zones.flatMap((zone) => {
          const place = this.places.get(zone.series);
          return place ? [zoneCard(place, zone, names.get(zone.series) ?? [], this.words)] : [];
        }),
        [...told].map(errorKey),
      );
    } catch (failure) {
      this.markSilent(sites.filter(({ series }) => counts.get(series)?.()));
      if (round.active) console.log('查询异常:', failure);
    }
    this.rounds.advance(round, sites.length);
  }

  private async askLocalHouse(round: Round, sites: readonly HomeSite[]): Promise<void> {
    for (const site of sites) {
      const counts = round.ask(site.series);
      try {
        const zones = await this.zones.query(site.device, {
          group: round.group,
        });
        if (!counts()) return;
        const place = this.placeOf(site);
        const names = relayNames(site.device);
        const cards = zones.map(({ manual, ...zone }) =>
          zoneCard(place, { ...zone, mode: manual ? '1' : '0' }, names, this.words),
        );
        this.put(cards, [errorKey(site.series)]);
      } catch {
        if (counts()) this.put([errorCard(this.placeOf(site))]);
      }
      this.rounds.advance(round, 1);
    }
  }

  private async askMachines(round: Round, machines: HomeSite[]): Promise<void> {
    await Promise.all(
      machines.map(async (machine) => {
        const { series } = machine;
        const asked = this.machineQuestions.get(series) ?? this.askMachine(round, machine);
        this.machineQuestions.set(series, asked);
        await asked;
        if (this.machineQuestions.get(series) === asked) this.machineQuestions.delete(series);
        this.rounds.advance(round, 1);
      }),
    );
  }

  /** A machine that answers is there. Its card and its failure take each other's place. */
  private async askMachine(round: Round, site: HomeSite): Promise<void> {
    const { series, password } = site;
    const device = polled(site.device);
    const { group } = round;
    const counts = round.ask(series);
    try {
      if (!this.auth.checkDeviceAuth(device)) {
        await this.auth.loginDeviceWithUser(device, 'machine', password, group);
        if (!counts()) return;
      }
      const reply = await this.machines.query(device, password, {
        group,
      });
      if (!counts()) return;
      const card = machineCard(this.placeOf(site), reply.fertilizerType, this.words.online);
      this.put([card], [errorKey(series)]);
    } catch {
      if (counts()) this.put([errorCard(this.placeOf(site))], [series]);
    }
  }

  private put(cards: readonly SiteStatusItem[], removed: readonly string[] = []): void {
    this.cards.update((shown) =>
      putCards(
        shown.filter((card) => !removed.includes(card.key)),
        cards,
      ),
    );
  }

  /** Their cards are old from now on. A site without any gets one that says that it does not answer. */
  private markSilent(sites: readonly HomeSite[]): void {
    const silent = new Set(sites.map(({ series }) => series));
    const shown = new Set(this.cards().map((card) => card.serias));
    this.cards.update((cards) =>
      cards.map((card) => (silent.has(card.serias) ? asOld(card) : card)),
    );
    const unknown = sites.filter(({ series }) => !shown.has(series));
    this.put(unknown.map((site) => errorCard(this.placeOf(site), this.words.noAnswer)));
  }

  private placeOf(site: SiteRecord): SitePlace {
    return this.places.get(site.series) ?? { ...site, index: 0 };
  }

  private queryNames(device: Device): Promise<string> {
    return this.nameConfig.inquiry(polled(device), { group: REQUEST_GROUP });
  }

  private nameCurtains(device: Device): void {
    const names = relayNames(device);
    this.cards.update((cards) =>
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
