/*
 * Shows one fertigation machine and keeps what is on screen up to date while the page is open. On
 * opening, the list of screens is loaded first, since it decides what has to be asked for: the
 * variables of the live values, and irrigation groups and reports just where a screen of that kind
 * exists. Leaving stops the polling and suspends the drawings but remembers what was shown, so
 * that coming back to the same machine and list can resume without loading. The menu leads from
 * here to other pages, commands and the deletion of stored copies.
 */
import {
  Component,
  ElementRef,
  computed,
  inject,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonMenu } from '@ionic/angular/ion-menu';
import { DeviceScreenComponent } from '@core/canvas/device-screen.component';
import { destination, isCommand, pageTarget } from '@core/canvas/page-target';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { MachineComponent } from '@core/machine-diagram/machine.component';
import { DeviceAuthService } from '@core/services/device-sign-in';
import {
  MachineFileQueryService,
  MemoryQueryService,
  MemoryUpdateService,
} from '@core/services/machine-files';
import { ScreenCommands } from '@core/services/screen-commands';
import { HouseSession } from '@core/session/house-session';
import { BusyComponent } from '@core/ui/busy.component';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { AskingNoticeComponent } from '@core/ui/asking-notice.component';
import { IconComponent } from '@core/ui/icon.component';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { showAsPanel } from '@core/ui/panel';
import { restart } from '@core/ui/restart';
import { ScrollToDirective } from '@core/ui/scroll-to.directive';
import { WayBack } from '@core/way-back';
import { MachineCommandService } from '../manual/manual-messages';
import { PageFilesService } from '../page-files';
import { RecyclerStatusQueryService } from '../recycler/recycler-status';
import { ValveNameConfigService } from '../valve-names';
import { fertilizer } from './fertilizer.texts';
import { Garden } from './garden';
import { GroupPanelComponent } from './group-panel.component';
import { GardenStatusQueryService, GroupStatusQueryService } from './irrigation-groups';
import { MachineLive } from './machine-live';
import { MachineMenu } from './machine-menu';
import { MachineMenuComponent, SystemPage } from './machine-menu.component';
import { MachineReports } from './machine-reports';
import { MachineScreens } from './machine-screens';
import { RecipeCentreComponent } from './recipe-centre.component';

/** What a command changed can be read so much later. */
const AFTER_COMMAND_MS = 1500;
/** The toast can be read until then. */
const RELOAD_AFTER_MS = 500;

/** Kinds of screens that machines have beside drawings and web pages. */
const GROUPS = '0';
const DIAGRAM = '2';

/** A fertigation machine, live, on the screens that it describes. */
@Component({
  selector: 'app-fertilizer',
  imports: [
    AskingNoticeComponent,
    DeviceScreenComponent,
    GroupPanelComponent,
    IconComponent,
    IonButton,
    IonContent,
    IonMenu,
    BusyComponent,
    LiveValuesComponent,
    MachineComponent,
    MachineMenuComponent,
    PageHeaderComponent,
    RecipeCentreComponent,
    ScrollToDirective,
  ],
  providers: [
    DEVICE_PAGE,
    DeviceAuthService,
    Garden,
    GardenStatusQueryService,
    GroupStatusQueryService,
    MachineCommandService,
    MachineFileQueryService,
    MachineLive,
    MachineMenu,
    MachineReports,
    MachineScreens,
    MemoryQueryService,
    MemoryUpdateService,
    PageFilesService,
    RecyclerStatusQueryService,
    ScreenCommands,
    ValveNameConfigService,
  ],
  templateUrl: './fertilizer.page.html',
  styleUrl: './fertilizer.page.scss',
})
export class FertilizerPage {
  private readonly page = inject(DevicePage);
  private readonly wayBack = inject(WayBack);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly files = inject(PageFilesService);
  protected readonly commands = inject(ScreenCommands);
  protected readonly live = inject(MachineLive);
  protected readonly garden = inject(Garden);
  protected readonly reports = inject(MachineReports);
  protected readonly menu = inject(MachineMenu);
  protected readonly screens = inject(MachineScreens);
  protected readonly uis = textsOf(fertilizer);
  /**
   * Templates reach only members of the component, so the module's constants are repeated here.
   */
  protected readonly GROUPS = GROUPS;
  protected readonly DIAGRAM = DIAGRAM;

  /** A further list of screens; empty for the main one. */
  private readonly json = computed(() => this.page.query().get('json') ?? '');
  /** What the screens belong to, once they were asked for. */
  private shown?: { device: Device; json: string };
  // Where the page was opened from holds until it closes: pages that lead back to it do not say it.
  private fromDashboard = false;
  /** True in a frame that was opened for this page. The frame's address still tells so after the page was reloaded. */
  private readonly embedded = signal(
    !!frameElement?.getAttribute('src')?.includes('#/fertilizer?'),
  );
  /** In a frame there is nowhere to go back to from the main screens. */
  protected readonly canGoBack = computed(() => !this.embedded() || this.json() !== '');

  /**
   * A failure ends the loading as well; otherwise it would go on for ever where nothing gets
   * drawn.
   */
  protected readonly isLoading = computed(
    () => !this.screens.failure() && !this.screens.areDrawn(),
  );
  /**
   * Undefined as long as there are no values, so the template gets names and values together or
   * not at all.
   */
  protected readonly content = computed(() => {
    const values = this.live.values();
    return values && { values, names: this.session.getVars(this.page.device()) };
  });
  protected readonly name = computed(() => this.page.device().name);
  /**
   * Stays at 1 until the load callback in enter has measured the block.
   */
  protected readonly canvasWidth = signal(1);

  private readonly block = viewChild.required<ElementRef<HTMLElement>>('block');
  private readonly drawings = viewChildren(DeviceScreenComponent);
  private readonly sideMenu = viewChild.required(IonMenu);

  constructor() {
    this.page.whenOpened(() => this.enter());
    this.page.whenLeft(() => this.leave());
  }

  /**
   * A further list leads back to the main one first, and only from there is the page left. Opened
   * from the dashboard with a json, it thus takes two steps: the main screens, then /desktop. A
   * local machine goes to the sign-in, wherever it was opened from.
   */
  protected goBack(): void {
    if (this.json()) this.page.back('/fertilizer', { json: '' });
    else if (this.page.device().local) this.wayBack.to('/login');
    else this.wayBack.to(this.fromDashboard ? '/desktop' : '/home-page');
  }

  protected refresh(): void {
    if (this.screens.failure()) {
      // Without this, enter could take the screens for shown and merely resume them, and the
      // failed load would not be repeated.
      delete this.shown;
      this.page.open();
    } else {
      this.live.refresh();
      // Same conditions as in follow: what was not started for want of such a screen is not
      // refreshed either.
      if (this.has(GROUPS)) this.garden.refresh();
      if (this.has(DIAGRAM)) this.reports.refresh();
    }
  }

  protected openMenu(): void {
    void this.sideMenu().open();
  }

  protected closeMenu(): void {
    void this.sideMenu().close();
  }

  protected openEntry(file: string, name: string): void {
    this.closeMenu();
    if (isCommand(file)) void this.actionCommand(file, name);
    else this.gotoConfigedPage(file);
  }

  protected openSystemPage(page: SystemPage): void {
    this.closeMenu();
    const isAdmin = this.page.device().usercode === 'admin';
    // Only the entry system depends on the user: admin gets user-view, everybody else
    // modify-password. Any other value is itself the last part of the path.
    const own = isAdmin ? 'user-view' : 'modify-password';
    this.page.forward(`/fertilizer/${page === 'system' ? own : page}`);
  }

  protected gotoConfigedPage(ui: string): void {
    if (ui === '') return;
    const { route, query } = destination(pageTarget(ui), 'fertilizer');
    // Leading slashes are cut and one is put back, so the routes a, /a and //a all become /a.
    this.page.forward(`/${route.replace(/^\/+/, '')}`, query);
  }

  protected async actionCommand(command: string, name: string): Promise<void> {
    const accepted = await this.commands.send(command, name);
    // The extra reading follows only an accepted command; otherwise the polling goes on as it is.
    if (accepted) this.live.refreshIn(AFTER_COMMAND_MS);
  }

  protected openStrategy(id: string, index: number): void {
    this.page.forward('/fertilizer/water-schema-config-view', { id, index });
  }

  protected clearFertilizerCache(): void {
    this.closeMenu();
    restart(() => this.clearAndReload());
  }

  private clearAndReload(): void {
    const machine = this.page.device();
    // A series number of blanks counts as missing. A local machine passes without one.
    if (!machine.series.trim() && !machine.local) {
      void this.message.toast(this.uis.noSeries);
      return;
    }
    // Nothing is undone when a step throws: what was cleared before it stays cleared, and the
    // remaining steps and the reload are left out.
    try {
      this.files.clear(machine);
      this.session.setValvesName(machine, {});
      this.session.setVars(machine, {});
    } catch {
      void this.message.toast(this.uis.cacheNotCleared);
      return;
    }
    void this.message.toast(this.uis.cacheCleared);
    // Objects in memory may still hold the old names and screens, so the whole app starts afresh.
    setTimeout(() => location.reload(), RELOAD_AFTER_MS);
  }

  /**
   * False while there is no list yet, so neither groups nor reports are started or refreshed
   * before the screens are known.
   */
  protected has(type: string): boolean {
    return this.screens.list()?.some((screen) => screen.type === type) ?? false;
  }

  /**
   * Resumes when device and json are those shown last, and otherwise forgets the old answers and
   * loads anew. The device is compared by identity, so an equal copy of it counts as another one.
   */
  private enter(): void {
    const device = this.page.device();
    const json = this.json();
    const isShown = this.shown?.device === device && this.shown.json === json;
    // Both flags are only ever switched on: opening the page again without these parameters does
    // not reset them.
    if (this.page.query().get('isDesktop') === '1') this.embedded.set(true);
    if (this.page.query().get('desktop') === '1') this.fromDashboard = true;
    showAsPanel(this.fromDashboard);
    // The list is checked too, because shown is set before the load has ended: a match alone does
    // not prove that there are screens.
    if (isShown && this.screens.list()) {
      this.drawings().forEach((drawing) => drawing.resume());
      this.follow();
      return;
    }
    this.shown = { device, json };
    // Done before loading, so that values, groups and reports of the former machine do not stand
    // beside the new screens.
    for (const followed of [this.live, this.garden, this.reports]) followed.forget();
    void this.menu.load();
    this.screens.load(json, () => {
      // A block that measures 0 falls back to the width of the body.
      this.canvasWidth.set(this.block().nativeElement.clientWidth || document.body.clientWidth);
      // The menu loads alongside and is not awaited. If it has failed by the time the screens are
      // there, it gets another try.
      if (this.menu.failed()) this.menu.refresh();
      // Has to wait for the load: follow reads the variables and the kinds of the screens.
      this.follow();
    });
  }

  /**
   * Leaves shown as it is, which is what lets the next enter resume these drawings.
   */
  private leave(): void {
    this.drawings().forEach((drawing) => drawing.suspend());
    for (const followed of [this.screens, this.live, this.garden, this.reports]) followed.stop();
    this.closeMenu();
    showAsPanel(false);
  }

  private follow(): void {
    this.live.start(this.screens.variables());
    if (this.has(GROUPS)) this.garden.start();
    if (this.has(DIAGRAM)) this.reports.start();
  }
}
