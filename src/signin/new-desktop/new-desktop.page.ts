import {
  Component,
  ElementRef,
  OnDestroy,
  computed,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { COMPANY, DEFAULT_HOUSE_ADDRESS } from '@settings';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { CLOUD, Device, deviceOfSite } from '@core/device';
import { delay } from '@core/delay';
import { isAnswerLost } from '@core/failure';
import { common } from '@core/i18n/common';
import { TextSection, textsOf } from '@core/i18n/language';
import { fromScaled, parseNumber } from '@core/numbers';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { FertilizerLoginService } from '@core/services/device-sign-in';
import { nameCache } from '@core/services/name-cache';
import { NameConfigService } from '@core/services/name-config';
import { HouseMemoriesQueryService, SENSOR_FAULT, ZoneSummary } from '@core/services/zone-queries';
import { CredentialStore } from '@core/session/credential-store';
import { lastDevice } from '@core/session/last-device';
import { SiteRecord, readSiteList } from '@core/session/site-list';
import { TransportService } from '@core/transport/transport.service';
import { FrameComponent } from '@core/ui/frame.component';
import { SITES_CHANGED } from '@core/ui/frame-events';
import { NoSitesComponent } from '@core/ui/no-sites.component';
import { setCookie } from '../cookies';
import { MenuEntry, readMenu } from './left-menu';
import { HousePanel, Panel, drawnPanel, greenhousePanel, machinePanel, menuPanel } from './panels';
import { SiteTileQueryService } from './site-tile-query.service';
import { TILE_FILTERS, Tile, TileFilter, filterTiles, tilesOf, withoutPasswords } from './tiles';

const newDesktop = {
  chooseSite: ['请选择温室或水肥机', 'Choose a greenhouse or a machine'],
} as const satisfies TextSection;

const PAGE_SIZE = 6;

/** A site's page opens without the names if they take longer than this, and then asks for them itself. */
const NAMES_MS = 1000;

/** The wall screen: the user's sites as tiles, and beside them what was chosen, in frames. */
@Component({
  selector: 'app-new-desktop',
  imports: [IonContent, FrameComponent, NoSitesComponent],
  templateUrl: './new-desktop.page.html',
  styleUrl: './new-desktop.page.scss',
  providers: [
    TransportService,
    HouseMemoriesQueryService,
    FertilizerLoginService,
    ConfigFileQueryService,
    NameConfigService,
    SiteTileQueryService,
  ],
})
export class NewDesktopPage implements OnDestroy {
  private readonly credentials = inject(CredentialStore);
  private readonly files = inject(ConfigFileQueryService);
  private readonly names = inject(NameConfigService);
  private readonly status = inject(SiteTileQueryService);

  private readonly nav = inject(NavController);

  private readonly user = localStorage.getItem('user') ?? '';
  private readonly menuKey = `LEFT_MENU_${this.user}`;
  private readonly transport = inject(TransportService);
  private readonly showings = new Latest();
  private readonly choices = new Latest();

  protected readonly uis = { ...textsOf(common), ...textsOf(newDesktop) };
  protected readonly company = COMPANY.zh;

  /** The last known menu, until it is read again: one that appears late would push the tiles from under a finger. */
  protected readonly menu = signal<readonly MenuEntry[]>([]);
  protected readonly panel = signal<Panel>({ kind: 'custom', address: '' });
  /** The tile or menu entry whose pages are shown. */
  protected readonly chosen = signal<string | undefined>(undefined);

  private readonly tiles = computed(() => tilesOf(this.status.sites(), this.status.answers()));
  protected readonly silent = this.status.silent;
  protected readonly hasNoSites = computed(() => this.status.sites().length === 0);
  private readonly side = viewChild.required<ElementRef<HTMLElement>>('side');
  protected readonly filter = signal<TileFilter>('all');
  protected readonly filters = computed(() =>
    TILE_FILTERS.map(({ filter, label }) => {
      return { filter, text: `${label}[${filterTiles(this.tiles(), filter).length}]` };
    }),
  );

  private readonly shown = computed(() => filterTiles(this.tiles(), this.filter()));
  protected readonly pageCount = computed(() => Math.ceil(this.shown().length / PAGE_SIZE));
  protected readonly page = linkedSignal<number, number>({
    source: this.pageCount,
    computation: (count, before) => (before && before.value <= count ? before.value : 1),
  });
  protected readonly typedPage = signal('1');
  protected readonly pageTiles = computed(() =>
    this.shown().slice((this.page() - 1) * PAGE_SIZE, this.page() * PAGE_SIZE),
  );

  protected showList(filter: TileFilter): void {
    this.filter.set(filter);
  }

  protected prePage(): void {
    if (this.page() > 1) this.page.update((page) => page - 1);
  }

  protected nextPage(): void {
    if (this.page() < this.pageCount()) this.page.update((page) => page + 1);
  }

  protected go(): void {
    const typed = Math.trunc(parseNumber(this.typedPage()) ?? this.page());
    this.page.set(Math.max(1, Math.min(typed, this.pageCount())));
    this.typedPage.set(String(this.page()));
  }

  protected zoneValues({ temperature, humidity, co2, light }: ZoneSummary) {
    return [
      { label: this.uis.temperature, text: temperature, scale: 10 },
      { label: this.uis.humi, text: humidity, scale: 10 },
      { label: 'CO2', text: co2, scale: 1 },
      { label: this.uis.lux, text: light, scale: 1 },
    ].map(({ label, text, scale }) => {
      const isFault = text === SENSOR_FAULT;
      return { label, isFault, value: isFault ? this.uis.fault : fromScaled(text, scale) };
    });
  }

  /** The first digit of a series tells controllers from machines. */
  protected async choose(tile: Tile): Promise<void> {
    if (tile.kind === 'silent') return;
    this.showSide();
    const { site } = tile;
    const serial = tile.kind === 'zone' ? tile.zone.zone : '';
    if (site.series.startsWith('1')) {
      this.chosen.set(tile.key);
      await this.openGreenhouse(site, serial);
    } else if (site.series.startsWith('2')) {
      this.chosen.set(tile.key);
      await this.openMachine(site);
    }
  }

  protected toIframe(entry: MenuEntry): void {
    this.choices.next();
    this.showSide();
    this.chosen.set(entry.zh);
    this.panel.set(menuPanel(entry, this.user));
  }

  /** Opens the site list as a page, not in the frame, so that the tiles are read anew on the way back. */
  protected manageSites(): void {
    void this.nav.navigateForward('manage-houses', { queryParams: { desktop: '1' } });
  }

  /** Scrolls to the top of the panel, which stands below the tiles on narrow screens. */
  private showSide(): void {
    const side = this.side().nativeElement;
    side.scrollTop = 0;
    side.scrollIntoView({ behavior: 'smooth' });
  }

  private async openGreenhouse(site: SiteRecord, serial: string): Promise<void> {
    const isNewest = this.choices.next();
    const device = this.select(site, serial);
    if (site.type === '3') {
      this.panel.set(drawnPanel(site, this.user, serial));
      return;
    }
    this.showWithoutPage(greenhousePanel(site, serial));
    const withoutNames = delay(NAMES_MS).then(() => undefined);
    const names = await Promise.race([this.askNames(device), withoutNames]);
    if (isNewest()) this.panel.set(greenhousePanel(site, serial, names));
  }

  private async openMachine(site: SiteRecord): Promise<void> {
    const isNewest = this.choices.next();
    if (site.type === '4') {
      this.panel.set(drawnPanel(site, this.user));
      return;
    }
    const device = this.select(site, '');
    const panel = machinePanel(site);
    this.showWithoutPage(panel);
    const named = this.status.queryDeviceSwitchNames(device).catch((failure) => {
      console.log('查询施肥机设备开关名称失败:', failure);
    });
    await Promise.race([named, delay(NAMES_MS)]);
    if (isNewest()) this.panel.set(panel);
  }

  /**
   * Shows the site's chart alone while its names are being read. The page of the previous site closes at once, so that
   * it takes no commands beside the newly marked tile.
   */
  private showWithoutPage(panel: HousePanel): void {
    this.panel.set({ ...panel, page: '' });
  }

  /** Resolves to the series, "^" and the device's names for the page that opens, or to undefined on a failure. */
  private async askNames(device: Device): Promise<string | undefined> {
    try {
      const reply = await this.names.inquiry(device);
      return nameCache.store(device, reply) ? `${device.series}^${reply}` : undefined;
    } catch (failure) {
      console.log('查询设备开关名称失败:', failure);
      return undefined;
    }
  }

  private select(site: SiteRecord, serial: string): Device {
    const device = deviceOfSite({ ...site, address: DEFAULT_HOUSE_ADDRESS }, serial);
    lastDevice.write(device);
    localStorage.setItem('isDesktop', '1');
    return device;
  }

  /** Reads the site list again after the user has edited it in the frame beside the tiles. */
  private readonly takeSites = () => {
    this.ionViewWillLeave();
    this.ionViewWillEnter();
  };

  private async loadSites(): Promise<void> {
    const isShown = this.showings.next();
    const stored = ['houses', this.menuKey].map((name) => this.credentials.get(name));
    const [siteList = '', menu = '[]'] = await Promise.all(stored);
    if (!isShown()) return;
    this.menu.set(JSON.parse(menu));
    void this.getList();
    setCookie('x_houses', withoutPasswords(siteList), 7);
    this.status.start(readSiteList(siteList));
  }

  /** A user without a menu file has no menu. */
  private async getList(): Promise<void> {
    const path = `userconf/${this.user}/${this.user}.json`;
    try {
      this.menu.set(readMenu(await this.files.query(CLOUD, path)));
    } catch (failure) {
      if (isAnswerLost(failure)) return;
      this.menu.set([]);
    }
    // Addresses in it may hold passwords.
    await this.credentials.set(this.menuKey, JSON.stringify(this.menu()));
  }

  ionViewWillEnter(): void {
    addEventListener(SITES_CHANGED, this.takeSites);
    void this.loadSites();
  }

  ionViewWillLeave(): void {
    removeEventListener(SITES_CHANGED, this.takeSites);
    this.showings.cancel();
    this.status.stop();
    this.transport.endQueries();
  }

  ngOnDestroy(): void {
    this.ionViewWillLeave();
  }
}
