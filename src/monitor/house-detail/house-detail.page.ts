import { Location } from '@angular/common';
import {
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonPopover } from '@ionic/angular/ion-popover';
import { MenuEntry } from '@core/canvas/device-menu';
import { DeviceScreenComponent } from '@core/canvas/device-screen.component';
import { Refusal } from '@core/failure';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { MemoryUpdateService } from '@core/services/machine-files';
import { ScreenCommands } from '@core/services/screen-commands';
import { SerialDetailQueryService } from '@core/services/zone-queries';
import { HouseSession } from '@core/session/house-session';
import { BusyComponent } from '@core/ui/busy.component';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { AskingNoticeComponent } from '@core/ui/asking-notice.component';
import { deviceWork } from '@core/ui/device-work.texts';
import { hideQuery } from '@core/ui/hidden-query';
import { IconComponent } from '@core/ui/icon.component';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { showAsPanel } from '@core/ui/panel';
import { DetailListMenuComponent } from './detail-list-menu.component';
import { device_detail } from './house-detail.texts';
import { PageTrace } from './page-trace';
import { MenuRow, ZoneActions } from './zone-actions';
import { zoneCache } from './zone-cache';
import { ZoneLive } from './zone-live';
import { ZoneMenu } from './zone-menu';
import { ZoneNames } from './zone-names';
import { ZoneScreens } from './zone-screens';

/** How long a controller needs after a command until it reports the change. */
const AFTER_COMMAND_MS = 1500;

/** One zone of a greenhouse, live, on the screens that its controller describes. */
@Component({
  selector: 'app-house-detail',
  imports: [
    IonButton,
    IonContent,
    IonPopover,
    BusyComponent,
    PageHeaderComponent,
    IconComponent,
    AskingNoticeComponent,
    DeviceScreenComponent,
    LiveValuesComponent,
    DetailListMenuComponent,
  ],
  providers: [
    DEVICE_PAGE,
    DeviceAuthService,
    MemoryUpdateService,
    PageTrace,
    ScreenCommands,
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
  private readonly page = inject(DevicePage);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly dac = inject(DeviceAuthService);
  private readonly location = inject(Location);
  private readonly trace = inject(PageTrace);
  private readonly names = inject(ZoneNames);
  protected readonly actions = inject(ZoneActions);
  protected readonly commands = inject(ScreenCommands);
  protected readonly live = inject(ZoneLive);
  protected readonly menu = inject(ZoneMenu);
  protected readonly screens = inject(ZoneScreens);
  protected readonly uis = textsOf(device_detail);

  /** The device and screen that the page shows or is loading. */
  private place = '';
  /** Whether the device accepts its user; undefined until that is known. */
  private readonly signedIn = signal<boolean | undefined>(undefined);
  private readonly refused = computed(() => this.signedIn() === false);

  private readonly drawings = viewChildren(DeviceScreenComponent);
  /** The file of the further screen that is open; empty on the device's first screen. */
  private readonly json = signal('');
  /** Kept until the page closes, because pages that lead back here do not say where it was opened from. */
  private fromDashboard = false;
  private readonly embedded = signal(false);
  /** In a frame there is nowhere to go back to from the first screen. */
  protected readonly canGoBack = computed(() => !this.embedded() || this.json() !== '');
  private readonly popover = viewChild(IonPopover);
  protected readonly menuAt = signal<Event | undefined>(undefined);
  /** The screens of devices are designed for a canvas that is as wide as the window is high. */
  protected readonly canvasWidth = document.body.offsetHeight - 20;

  protected readonly title = computed(() => {
    const { name, serial } = this.page.device();
    return `${name}-${serial}${textsOf(common).zone}`;
  });
  protected readonly content = computed(() => {
    const values = this.live.values();
    return values && { values, names: this.session.getVars(this.page.device()) };
  });
  /** Replaces the zone's status in the heading when the status could not be read or is old. */
  protected readonly trouble = computed(() => {
    if (this.live.failed()) return textsOf(deviceWork).notRead;
    return this.live.isOld() ? textsOf(common).old : '';
  });
  private readonly failed = computed(
    () => this.refused() || this.live.failed() || this.screens.failed(),
  );
  /** True until all screens have been drawn once, so that nobody sees them empty. */
  protected readonly isDataLoading = computed(
    () => !this.failed() && !(this.live.values() && this.screens.areDrawn()),
  );

  constructor() {
    this.page.whenOpened(() => this.enter());
    this.page.whenLeft(() => this.leave());
    // New values show that the device can be reached: what could not be read before is asked for again.
    effect(() => {
      if (this.live.values()) untracked(() => this.loadMissing());
    });
    effect(() => {
      const stage = this.failed() ? 'loading-false-error' : 'loading-false';
      if (!this.isDataLoading()) this.trace.log(stage);
    });
  }

  protected goback(): void {
    localStorage.setItem('RELOADHOME', '1');
    if (this.json()) this.actions.backToFirstScreen(this.page.device());
    else this.actions.backToSites(this.page.device(), this.fromDashboard);
  }

  protected actRefresh(): void {
    if (this.refused() || this.screens.failed()) {
      this.place = '';
      this.page.open();
    } else if (this.screens.variables().length > 0) this.live.refresh();
    void this.message.toastWithSeconds(this.uis.refreshed, 1000);
  }

  protected operationClicked(event: Event): void {
    this.menuAt.set(event);
    void this.menu.load(this.page.device());
  }

  /** Dismisses the menu directly, because the template of a page that is being left no longer follows `menuAt`. */
  private closeMenu(): void {
    void this.popover()?.dismiss();
  }

  protected openRow(row: MenuRow): void {
    this.closeMenu();
    void this.actions.openRow(this.page.device(), row);
  }

  protected openEntry(entry: MenuEntry): void {
    this.closeMenu();
    void this.refreshAfter(this.actions.openEntry(this.page.device(), entry));
  }

  protected gotoConfigedPage(ui: string): void {
    void this.actions.gotoConfigedPage(this.page.device(), ui);
  }

  protected actionCommand(action: string, name: string): void {
    void this.refreshAfter(this.commands.send(action, name));
  }

  private async refreshAfter(command: Promise<boolean>): Promise<void> {
    zoneCache.expire(this.page.device());
    if (await command) this.live.refreshIn(AFTER_COMMAND_MS);
  }

  /**
   * Begins each visit: of another zone or screen, of the same one with newer data, or on the way back from a page that
   * was opened from here.
   */
  private enter(): void {
    const query = this.page.query();
    const device = this.page.device();
    this.json.set(query.get('json') ?? '');
    if (query.get('CPYH') === 'T') this.embedded.set(true);
    if (query.get('desktop') === '1') this.fromDashboard = true;
    this.drawings().forEach((drawing) => drawing.resume());
    // Tells the configuration pages to read the controller's file again.
    localStorage.setItem('needrenew', '1');
    showAsPanel(this.fromDashboard);
    this.live.open(device, query.get('data'));

    const { address, series, serial, type } = device;
    this.trace.log('construct', { series, serial, type });
    const place = JSON.stringify([address, series, serial, this.json()]);
    if (place === this.place && this.signedIn() === true) return this.resume();
    this.place = place;
    this.open();
  }

  private leave(): void {
    this.drawings().forEach((drawing) => drawing.suspend());
    this.live.pause();
    this.closeMenu();
    showAsPanel(false);
  }

  private resume(): void {
    const handedOver = this.page.query().get('nameconfig');
    if (this.signedIn()) void this.names.load(this.page.device(), handedOver);
    this.live.resume();
  }

  private open(): void {
    this.signedIn.set(undefined);
    this.screens.clear();
    void this.signIn();
  }

  /**
   * Signs in to the device and then loads its screens. When the device does not answer, `loadMissing` tries again
   * later.
   */
  private async signIn(): Promise<void> {
    const isCurrent = this.page.moment();
    this.screens.unreachable.set(false);
    try {
      await this.askToSignIn();
      if (!isCurrent()) return;
      this.signedIn.set(true);
      this.loadScreens();
    } catch (failure) {
      if (!isCurrent()) return;
      if (failure instanceof Refusal) {
        this.signedIn.set(false);
        void this.message.mention(this.uis.signInError, this.uis.signInAgain);
      } else this.screens.notRead(this.json(), failure);
    }
    this.resume();
  }

  private async askToSignIn(): Promise<void> {
    const device = this.page.device();
    const { series } = device;
    // Only pages outside this app pass a password on. For all others the site list has it.
    const password = this.page.query().get('xpwd') || undefined;
    if (password) hideQuery(this.location, 'xpwd');
    if (this.dac.checkDeviceAuth(device)) {
      this.trace.log('auth-cache-hit', { series });
      return;
    }
    this.trace.log('auth-start', { series });
    let ok = false;
    try {
      await this.dac.loginDevice2(device, 'greenhouse', password);
      ok = true;
    } finally {
      this.trace.log('auth-end', { series, ok });
    }
  }

  private loadMissing(): void {
    if (!this.screens.unreachable()) return;
    if (this.signedIn()) this.loadScreens();
    else void this.signIn();
  }

  private loadScreens(): void {
    const appPictures = this.page.query().has('isby1000');
    void this.screens.load(this.page.device(), this.json(), appPictures);
  }
}
