import {
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonPopover } from '@ionic/angular/ion-popover';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { CanvasPageComponent } from '@core/canvas/canvas-page.component';
import { PictureCache } from '@core/canvas/picture-cache';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { MemoryUpdateService } from '@core/services/machine-files';
import { NameConfigService } from '@core/services/name-config';
import { SerialDetailQueryService } from '@core/services/zone-queries';
import { modeOf, readDeviceQuery, selectedDevice, turnTo } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { localAddress } from '@core/transport/server-mode';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { FrameComponent } from '@core/ui/frame.component';
import { IconComponent } from '@core/ui/icon.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { showAsPanel } from '@core/ui/panel';
import { DetailListMenuComponent } from './detail-list-menu.component';
import { device_detail } from './house-detail.texts';
import { PageTrace } from './page-trace';
import { MenuRow, ZoneActions } from './zone-actions';
import { zoneCache } from './zone-cache';
import { ZoneLive } from './zone-live';
import { MenuEntry, ZoneMenu } from './zone-menu';
import { ZoneNames } from './zone-names';
import { ZoneScreens } from './zone-screens';

/** What a command changed can be read so much later. */
const AFTER_COMMAND_MS = 1500;

/** One zone of a greenhouse, live, on the screens that its controller describes. */
@Component({
  selector: 'app-house-detail',
  imports: [
    IonButton,
    IonContent,
    IonPopover,
    IonSpinner,
    PageHeaderComponent,
    IconComponent,
    CanvasPageComponent,
    FrameComponent,
    DetailListMenuComponent,
  ],
  providers: [
    TransportService,
    ConfigFileQueryService,
    DeviceAuthService,
    MemoryUpdateService,
    NameConfigService,
    PageTrace,
    SerialDetailQueryService,
    ZoneActions,
    ZoneLive,
    ZoneMenu,
    ZoneNames,
    ZoneScreens,
  ],
  templateUrl: './house-detail.page.html',
  styleUrl: './house-detail.page.scss',
})
export class HouseDetailPage {
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly dac = inject(DeviceAuthService);
  private readonly trace = inject(PageTrace);
  private readonly names = inject(ZoneNames);
  private readonly actions = inject(ZoneActions);
  protected readonly live = inject(ZoneLive);
  protected readonly menu = inject(ZoneMenu);
  protected readonly screens = inject(ZoneScreens);
  protected readonly uis = textsOf(device_detail);

  private query = inject(ActivatedRoute).snapshot.queryParamMap;
  private readonly device = signal(readDeviceQuery(this.query));
  /** Device and screen that are open or on their way. */
  private place = '';
  private readonly openings = new Latest();
  /** The device has answered the sign-in, one way or the other. */
  private signInAnswered = false;
  private readonly refused = signal(false);

  private readonly canvases = viewChildren(CanvasPageComponent);
  private shown = false;
  /** A further screen of the device, by its file; empty on the first. */
  private readonly json = signal('');
  // Where the page was opened from holds until it closes: pages that lead back to it do not say it.
  private fromDashboard = false;
  private readonly embedded = signal(false);
  /** In a frame there is nowhere to go back to from the first screen. */
  protected readonly canGoBack = computed(() => !this.embedded() || this.json() !== '');
  private readonly popover = viewChild(IonPopover);
  protected readonly menuAt = signal<Event | undefined>(undefined);
  protected readonly pictures = new PictureCache();
  /** Screens were laid out for canvases as wide as the window is high. */
  protected readonly canvasWidth = document.body.offsetHeight - 20;

  protected readonly title = computed(() => {
    const { name, serial } = this.device();
    return `${name}-${serial}${textsOf(common).zone}`;
  });
  protected readonly content = computed(() => {
    const values = this.live.values();
    return values && { values, names: this.session.getVars() };
  });
  private readonly failed = computed(
    () => this.refused() || this.live.failed() || this.screens.failed(),
  );
  /** Until everything has been drawn once: nobody sees empty screens. */
  protected readonly isDataLoading = computed(
    () => !this.failed() && !(this.live.values() && this.screens.areDrawn()),
  );

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => this.enter(query));
    inject(DestroyRef).onDestroy(() => this.ionViewWillLeave());

    // A zone that answers again can be asked for the screens that could not be read.
    effect(() => {
      if (this.live.values() && untracked(this.screens.unreachable)) this.loadScreens();
    });
    effect(() => {
      const stage = this.failed() ? 'loading-false-error' : 'loading-false';
      if (!this.isDataLoading()) this.trace.log(stage);
    });
  }

  ionViewWillEnter(): void {
    this.shown = true;
    this.canvases().forEach((canvas) => canvas.resume());
    this.takeOver();
    if (this.refused()) void this.open();
    else this.resume();
  }

  ionViewWillLeave(): void {
    this.shown = false;
    this.canvases().forEach((canvas) => canvas.suspend());
    this.live.pause();
    this.actions.cancel();
    this.closeMenu();
    showAsPanel(false);
  }

  protected goback(): void {
    localStorage.setItem('RELOADHOME', '1');
    if (this.json()) void this.actions.backToFirstScreen(this.device());
    else void this.actions.backToSites(this.device(), this.fromDashboard);
  }

  protected actRefresh(): void {
    if (this.refused() || this.screens.failed()) void this.open();
    else if (this.screens.showValues()) this.live.refresh();
    void this.message.toastWithSeconds(this.uis.refreshed, 1000);
  }

  protected operationClicked(event: Event): void {
    this.menuAt.set(event);
    void this.menu.load(this.device());
  }

  /** At once: the template of a page that is being left no longer follows `menuAt`. */
  private closeMenu(): void {
    void this.popover()?.dismiss();
  }

  protected openRow(row: MenuRow): void {
    this.closeMenu();
    void this.actions.openRow(this.device(), row);
  }

  protected openEntry(entry: MenuEntry): void {
    this.closeMenu();
    void this.refreshAfter(this.actions.openEntry(this.device(), entry));
  }

  protected gotoConfigedPage(ui: string): void {
    void this.actions.gotoConfigedPage(this.device(), ui);
  }

  protected actionCommand(action: string, name: string): void {
    void this.refreshAfter(this.actions.actionCommand(this.device(), action, name));
  }

  private async refreshAfter(command: Promise<boolean>): Promise<void> {
    const device = this.device();
    if (!(await command)) return;
    zoneCache.expire(device);
    if (this.shown) this.live.refreshIn(AFTER_COMMAND_MS);
  }

  /** Another zone, another screen, or the same again with newer data. */
  private enter(query: ParamMap): void {
    this.query = query;
    this.json.set(query.get('json') ?? '');
    this.actions.cancel();
    const device = readDeviceQuery(query);
    if (device.local) device.address = localAddress(device.address, modeOf(device));
    this.device.set(device);
    if (query.get('CPYH') === 'T') this.embedded.set(true);
    if (query.get('desktop') === '1') this.fromDashboard = true;
    this.takeOver();
    this.live.open(device, query.get('data'));

    const { address, series, serial, type } = device;
    this.trace.log('construct', { series, serial, type });
    const place = JSON.stringify([address, series, serial, this.json()]);
    if (place !== this.place || this.refused()) {
      this.place = place;
      void this.open();
    } else {
      this.resume();
    }
  }

  /** Once the page is shown and the device has answered, whichever comes later. */
  private resume(): void {
    if (!this.shown || !this.signInAnswered) return;
    if (!this.refused()) void this.names.load(this.device(), this.query.get('nameconfig'));
    this.live.resume();
  }

  /** Other pages and frames may have turned to another device meanwhile. */
  private takeOver(): void {
    const device = this.device();
    turnTo(device);
    this.session.setDevseSsion({ ...device, data: zoneCache.read(device) ?? '' });
    selectedDevice.write(device);
    // The configuration pages read the controller's file again.
    localStorage.setItem('needrenew', '1');
    showAsPanel(this.fromDashboard);
  }

  private async open(): Promise<void> {
    const isCurrent = this.openings.next();
    this.signInAnswered = false;
    this.refused.set(false);
    this.screens.clear();
    const accepted = await this.signIn();
    if (!isCurrent()) return;
    this.signInAnswered = true;
    this.refused.set(!accepted);
    if (accepted) this.loadScreens();
    else void this.message.mention(this.uis.signInError, this.uis.signInAgain);
    this.resume();
  }

  private async signIn(): Promise<boolean> {
    const { series, usercode } = this.device();
    if (this.dac.checkDeviceAuth(series)) {
      this.trace.log('auth-cache-hit', { series });
      return true;
    }
    this.trace.log('auth-start', { series });
    // Pages of this app hand no password on: the site list has it.
    const password = this.query.get('xpwd') || undefined;
    const ok = await this.dac.loginDevice2(series, '0', usercode, password).then(
      () => true,
      () => false,
    );
    this.trace.log('auth-end', { series, ok });
    return ok;
  }

  private loadScreens(): void {
    const appPictures = this.query.has('isby1000');
    void this.screens.load(this.device(), this.json(), appPictures);
  }
}
