import { Component, OnDestroy, computed, effect, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Params } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { map } from 'rxjs';
import { deviceQueryParams, readDevice } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { ConfigFileQueryService } from '@core/services/config-files';
import { DeviceAuthService, FertilizerLoginService } from '@core/services/device-sign-in';
import { NameConfigService } from '@core/services/name-config';
import { HouseMemoriesQueryService } from '@core/services/zone-queries';
import { isGreenhouse, siteOf } from '@core/session/site-list';
import { resetAuthcodes } from '@core/transport/authcodes';
import { TransportService } from '@core/transport/transport.service';
import { CommandDirective } from '@core/ui/command.directive';
import { IconComponent } from '@core/ui/icon.component';
import { LanguageDialog } from '@core/ui/language-dialog';
import { NoSitesComponent } from '@core/ui/no-sites.component';
import { isSecondTap } from '@core/ui/stray-tap';
import { Jump } from '../jump';
import { HomeDetailMenuComponent } from './home-detail-menu.component';
import { homepage } from './home-page.texts';
import { HouseBatchStatusQueryService } from './house-batch-status-query.service';
import { SiteCardComponent } from './site-card.component';
import { SiteStatusItem } from './site-cards';
import { SiteStatusService } from './site-status.service';
import { ViewModeChoice, arrangement } from './view-mode';

/** Hundreds of cards are built a few at a time: the first are there at once, the page stays usable. */
const PORTION = 24;

/** All of the user's sites with their live values; a tap opens one. */
@Component({
  selector: 'app-home-page',
  imports: [
    IonHeader,
    IonToolbar,
    IonButtons,
    IonButton,
    IonContent,
    IonMenu,
    CommandDirective,
    IconComponent,
    NoSitesComponent,
    SiteCardComponent,
  ],
  templateUrl: './home-page.page.html',
  styleUrl: './home-page.page.scss',
  providers: [
    PopoverController,
    Jump,
    TransportService,
    HouseBatchStatusQueryService,
    HouseMemoriesQueryService,
    FertilizerLoginService,
    DeviceAuthService,
    ConfigFileQueryService,
    NameConfigService,
    SiteStatusService,
  ],
})
export class HomePagePage implements OnDestroy {
  private readonly status = inject(SiteStatusService);
  private readonly nav = inject(NavController);
  private readonly popovers = inject(PopoverController);
  private isMenuOpen = false;
  private readonly language = inject(LanguageDialog);

  protected readonly uis = textsOf(homepage);
  private readonly query = toSignal(
    inject(ActivatedRoute).queryParamMap.pipe(map((params) => readDevice(params))),
  );
  private readonly menu = viewChild.required(IonMenu);
  private detailNavigationInProgress = false;

  protected readonly dev_array = this.status.sites;
  protected readonly loading = this.status.loading;
  protected readonly viewMode = inject(ViewModeChoice).mode;
  protected readonly arrangement = computed(() =>
    arrangement(this.viewMode(), this.status.cards().length),
  );
  private readonly drawn = signal(PORTION);
  /** The narrow cards of machines stand together behind the wider ones. */
  private readonly displayItems = computed(() => {
    const cards = this.status.cards();
    if (this.viewMode() !== 'detail') return cards;
    const isHouse = (card: SiteStatusItem) => isGreenhouse(card.uitype);
    return [...cards.filter(isHouse), ...cards.filter((card) => !isHouse(card))];
  });
  protected readonly drawnItems = computed(() => this.displayItems().slice(0, this.drawn()));

  constructor() {
    resetAuthcodes();
    effect(() => {
      if (this.drawn() >= this.displayItems().length) return;
      setTimeout(() => this.drawn.update((count) => count + PORTION));
    });
    inject(Jump);
  }

  ionViewWillEnter(): void {
    this.detailNavigationInProgress = false;
    this.menu().swipeGesture = true;
    const query = this.query();
    if (query) void this.status.start(query);
  }

  ionViewWillLeave(): void {
    // A swipe on the next page would open the menu unseen, and it would take the focus.
    this.menu().swipeGesture = false;
    // The browser's back button leaves the page under its open menu. There may be none to close.
    this.popovers.dismiss().catch(() => undefined);
    this.status.stop();
  }

  ngOnDestroy(): void {
    this.status.stop();
  }

  /** The menu's pages belong to the cloud account. */
  protected get hasMenu(): boolean {
    return !this.query()?.local;
  }

  protected async openMenu(event: MouseEvent): Promise<void> {
    // The second half of a double tap on a page's way back ends here.
    if (this.isMenuOpen || isSecondTap(event)) return;
    this.isMenuOpen = true;
    const component = HomeDetailMenuComponent;
    const popover = await this.popovers.create({ component, event, translucent: true });
    await popover.present();
    await popover.onDidDismiss();
    this.isMenuOpen = false;
  }

  protected onRefresh(): void {
    this.status.refresh();
  }

  protected manageSites(): void {
    void this.nav.navigateForward('manage-houses');
  }

  protected readonly changeLanguage = () => this.language.changeLanguage();

  protected onSelect(card: SiteStatusItem, event: MouseEvent): void {
    // The second half of a double tap on the menu ends on the card beneath it.
    if (isSecondTap(event)) return;
    const site = siteOf(this.dev_array(), card.serias);
    if (!site) return;
    // A greenhouse that has never answered has no zone to open yet.
    if (card.mark === 'error' && isGreenhouse(site.type)) return this.onRefresh();
    const device = deviceQueryParams(site.device);
    if (isGreenhouse(site.type)) {
      void this.open('house-detail', { ...device, serial: card.serial });
    } else {
      void this.open('fertilizer', { ...device, type: card.fer_type, showheader: '1' });
    }
  }

  /** Nothing else is asked while a device's page loads; if it cannot be opened, the rounds go on. */
  private async open(route: string, queryParams: Params): Promise<void> {
    if (this.detailNavigationInProgress) return;
    this.detailNavigationInProgress = true;
    this.status.stop();
    const opened = await this.nav.navigateForward(route, { queryParams }).catch(() => false);
    if (!opened) this.ionViewWillEnter();
  }
}
