import { Injectable, inject, signal } from '@angular/core';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { DeviceAuthService, FertilizerLoginService } from '@core/services/device-sign-in';
import { nameCache } from '@core/services/name-cache';
import { NameConfigService } from '@core/services/name-config';
import { HouseMemoriesQueryService } from '@core/services/zone-queries';
import { CredentialStore } from '@core/session/credential-store';
import { DeviceQuery } from '@core/session/device-query';
import { SiteRecord, isGreenhouse, readSiteList } from '@core/session/site-list';
import { localAddress, serverMode, setServerMode } from '@core/transport/server-mode';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { DEFAULT_MACHINE_ADDRESS } from '@settings';
import { buildCurtainItems } from '../curtain-cells';
import { HouseBatchStatusQueryService } from './house-batch-status-query.service';
import { NameQueries } from './name-queries';
import {
  SitePlace,
  SiteStatusItem,
  errorCard,
  errorKey,
  machineCard,
  putCards,
  readBatch,
  zoneCard,
} from './site-cards';
import { Round, StatusRounds, rotated, roundDeadline } from './status-rounds';

const REFRESH_INTERVAL_MS = 15_000;
const INQUIRY_TIMEOUT_MS = 12_000;
const REQUEST_GROUP = 'home-page';
const MACHINES_AT_A_TIME = 2;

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

  readonly sites = signal<readonly SiteRecord[]>([]);
  readonly cards = signal<readonly SiteStatusItem[]>([]);

  private readonly words = textsOf(common);
  private readonly showing = new Latest();
  private readonly rounds = new StatusRounds((group) => this.transport.cancelRequestGroup(group));
  readonly loading = this.rounds.loading.asReadonly();
  private readonly names = new NameQueries(
    (site) => this.queryNames(site),
    (series) => this.nameCurtains(series),
  );
  private places = new Map<string, SitePlace>();
  private isLocal = false;
  private roundsStarted = 0;
  private timer?: ReturnType<typeof setTimeout>;

  /** The page comes on screen. */
  async start(query: DeviceQuery): Promise<void> {
    this.stop();
    const isCurrent = this.showing.next();
    this.isLocal = query.local;
    if (!query.local) {
      setServerMode('cloud');
      const houses = await this.credentials.get('houses').catch(() => undefined);
      if (!isCurrent()) return;
      this.take(readSiteList(houses ?? ''));
      for (const site of this.sites()) if (isGreenhouse(site.type)) this.names.enqueue(site);
      this.startRounds();
    } else if (serverMode() === 'machine' && query.address === DEFAULT_MACHINE_ADDRESS) {
      setServerMode('machine', query.address);
      const password = await this.credentials.get('pwd').catch(() => undefined);
      if (!isCurrent()) return;
      this.take([localSite(query, '1', password)]);
      this.startRounds();
    } else {
      setServerMode('house', localAddress(query.address, 'house'));
      const site = localSite(query, '0');
      this.take([site]);
      await this.reachLocalHouse(site, isCurrent, true);
    }
  }

  /** The page goes off screen: nothing is sent any more, and no late reply is taken. */
  stop(): void {
    this.showing.cancel();
    clearTimeout(this.timer);
    this.names.clear();
    this.rounds.cancelAll();
    this.roundsStarted = 0;
    this.transport.cancelRequestGroup(REQUEST_GROUP);
  }

  /** A round at once, with its progress shown. */
  async refresh(withProgress = true): Promise<void> {
    const sites = this.sites();
    const greenhouses = sites.filter((site) => isGreenhouse(site.type));
    const machines = rotated(sites.filter(isMachine), this.roundsStarted++);
    const total = withProgress ? greenhouses.length + machines.length : 0;
    await this.rounds.run(
      (round) =>
        Promise.all([
          this.isLocal
            ? this.askLocalHouse(round, greenhouses)
            : this.askGreenhouses(round, greenhouses),
          this.askMachines(round, machines),
        ]),
      { deadlineMs: roundDeadline(machines.length), total },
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
    site: SiteRecord,
    isCurrent: () => boolean,
    isFirst: boolean,
  ): Promise<void> {
    const reply = await this.queryNames(site).catch(failureText);
    if (!isCurrent()) return;
    if (nameCache.store(site.series, reply)) {
      this.startRounds();
      return;
    }
    if (isFirst) void this.message.toast(`查询设备名称配置错误:\n${reply}`);
    else console.log('查询设备名称配置错误:', reply);
    this.timer = setTimeout(
      () => void this.reachLocalHouse(site, isCurrent, false),
      REFRESH_INTERVAL_MS,
    );
  }

  private take(sites: SiteRecord[]): void {
    this.sites.set(sites);
    this.places = new Map(sites.map((site, index) => [site.series, { ...site, index }]));
    this.cards.update((cards) => cards.filter((card) => this.places.has(card.serias)));
  }

  /** The cloud answers for all greenhouses at once. When it fails, the last readings stay. */
  private async askGreenhouses(round: Round, sites: readonly SiteRecord[]): Promise<void> {
    if (sites.length === 0) return;
    const counts = new Map(sites.map(({ series }) => [series, round.ask(series)]));
    try {
      const reply = await this.batch.query(sites, round.group, INQUIRY_TIMEOUT_MS);
      const zones = readBatch(reply).filter(({ series }) => counts.get(series)?.());
      const names = new Map(sites.map(({ series }) => [series, relayNames(series)]));
      this.put(
        zones.flatMap((zone) => {
          const place = this.places.get(zone.series);
          return place ? [zoneCard(place, zone, names.get(zone.series) ?? [], this.words)] : [];
        }),
      );
    } catch (failure) {
      if (round.active) console.log('查询异常:', failure);
    }
    this.rounds.advance(round, sites.length);
  }

  private async askLocalHouse(round: Round, sites: readonly SiteRecord[]): Promise<void> {
    for (const site of sites) {
      const counts = round.ask(site.series);
      try {
        const zones = await this.zones.query(site, round.group, INQUIRY_TIMEOUT_MS);
        if (!counts()) return;
        const place = this.placeOf(site);
        const names = relayNames(site.series);
        const cards = zones.map(({ manual, ...zone }) =>
          zoneCard(place, { ...zone, mode: manual ? '1' : '0' }, names, this.words),
        );
        this.put(cards, errorKey(site.series));
      } catch {
        if (counts()) this.put([errorCard(this.placeOf(site))]);
      }
      this.rounds.advance(round, 1);
    }
  }

  private async askMachines(round: Round, machines: SiteRecord[]): Promise<void> {
    const worker = async () => {
      while (round.active) {
        const machine = machines.shift();
        if (!machine) return;
        await this.askMachine(round, machine);
        this.rounds.advance(round, 1);
      }
    };
    await Promise.all(Array.from({ length: MACHINES_AT_A_TIME }, worker));
  }

  /** A machine that answers is there. Its card and its failure take each other's place. */
  private async askMachine(round: Round, site: SiteRecord): Promise<void> {
    const { series } = site;
    const counts = round.ask(series);
    try {
      if (!this.auth.checkDeviceAuth(series)) {
        await this.auth.loginDevice(series, site.type, round.group);
        if (!counts()) return;
      }
      const reply = await this.machines.query(site, round.group, INQUIRY_TIMEOUT_MS);
      if (!counts()) return;
      const card = machineCard(this.placeOf(site), reply.fertilizerType, this.words.online);
      this.put([card], errorKey(series));
    } catch {
      if (counts()) this.put([errorCard(this.placeOf(site))], series);
    }
  }

  private put(cards: readonly SiteStatusItem[], removedKey?: string): void {
    this.cards.update((shown) =>
      putCards(
        shown.filter((card) => card.key !== removedKey),
        cards,
      ),
    );
  }

  private placeOf(site: SiteRecord): SitePlace {
    return this.places.get(site.series) ?? { ...site, index: 0 };
  }

  private queryNames({ series, user }: SiteRecord): Promise<string> {
    return this.nameConfig.inquiry(series, user, REQUEST_GROUP, INQUIRY_TIMEOUT_MS);
  }

  private nameCurtains(series: string): void {
    const names = relayNames(series);
    this.cards.update((cards) =>
      cards.map((card) =>
        card.serias === series && card.curtains.length > 0
          ? { ...card, curtains: buildCurtainItems(names, card.positions) }
          : card,
      ),
    );
  }
}

function relayNames(series: string): readonly string[] {
  return nameCache.read(series)?.relays ?? [];
}

/** On the local network a device goes by no series. */
function localSite(query: DeviceQuery, type: '0' | '1', password = ''): SiteRecord {
  const { address, usercode: user, name } = query;
  return { series: '', address, user, password, name, type, fertilizer: '', video: '' };
}
