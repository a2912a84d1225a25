import { Location } from '@angular/common';
import { Component, OnDestroy, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, NavigationSkipped, NavigationStart, Router } from '@angular/router';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { deviceQueryParams } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { ConfigUploadService } from '@core/services/config-upload';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { BusyComponent } from '@core/ui/busy.component';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { CommandDirective } from '@core/ui/command.directive';
import { IconComponent } from '@core/ui/icon.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { liesBefore } from '@core/way-back';
import { HUB_ROUTES } from '../hub-routes';
import { ConfigStore } from '../store/config-store';
import { auto_config } from './auto-config.texts';
import { pagesBetween, roomOf } from './by-way-of-hub';
import { ConfigSubmission } from './config-submission';
import { ConfigTransfer } from './config-transfer';
import { HUB_POLICIES } from './hub-policy';
import { FROM_CONTROLLER, LIGHT, LIGHT_PAGES, MENU, MenuEntry, TEMPLATE_ENTRIES } from './menu';

/**
 * Reads a controller's configuration whole, opens the pages that edit it, and writes it back whole.
 * It stays alive beneath those pages.
 */
@Component({
  selector: 'app-auto-config',
  imports: [
    IonContent,
    IonButton,
    BusyComponent,
    CommandDirective,
    IconComponent,
    PageHeaderComponent,
  ],
  templateUrl: './auto-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './auto-config.page.scss'],
  providers: [
    DEVICE_PAGE,
    ConfigUploadService,
    DeviceAuthService,
    ConfigTransfer,
    ConfigSubmission,
  ],
})
export class AutoConfigPage implements OnDestroy {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(DevicePage);
  private readonly transfer = inject(ConfigTransfer);
  private readonly submission = inject(ConfigSubmission);
  private readonly auth = inject(DeviceAuthService);
  private readonly message = inject(AlertToastPresenter);
  private readonly sheets = inject(ActionSheetController);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  private readonly location = inject(Location);

  private readonly policy = HUB_POLICIES[this.store.edition];
  private readonly route = `/${HUB_ROUTES[this.store.edition]}`;
  /** The configuration was opened for this device: what was edited since is not read over. */
  private readonly isOpened = this.page.perDevice(() => false);
  /** Address of the page that was to be opened when the hub came in between. */
  private asked?: string;

  protected readonly uis = textsOf(auto_config);
  protected readonly menu = MENU;
  protected readonly isLoading = this.transfer.isRunning;
  protected readonly step = this.transfer.step;
  protected readonly isShowDangerRow = signal(false);
  protected readonly weather = computed(() => this.store.get('weatherlight') === '1');
  /** Without a configuration there is nothing to set. */
  protected readonly isLocked = computed(() => this.isLoading() || !this.store.isLoaded());

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.asked = this.router.currentNavigation()?.extras.info as string | undefined;
      });
    this.page.whenOpened(() => void this.enter());
    // The hub waits for the end of earlier changes before it reads or sends.
    this.page.whenChanged(() => undefined);
  }

  /** A hub may also go because another one takes its place. */
  ngOnDestroy(): void {
    this.transfer.cancel();
    if (this.isOutside(this.router.url)) this.store.close();
  }

  /** Whichever way the hub is left by: its arrow, the browser's or the phone's back key, an address. */
  mayLeaveFor(url: string): boolean | Promise<boolean> {
    return !this.isOutside(url) || !this.store.isUnsubmitted() || this.askToLeave();
  }

  private async askToLeave(): Promise<boolean> {
    // Who presses back or forward again goes another way: the question for this one is void.
    const way = new AbortController();
    const events = this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart || event instanceof NavigationSkipped) way.abort();
    });
    const choice = await this.message.askBeforeLeaving(way.signal);
    events.unsubscribe();
    if (choice === 'submit') return this.submission.run();
    if (choice === 'drop') this.store.forget();
    return choice === 'drop';
  }

  private isOutside(url: string): boolean {
    return roomOf(url) !== HUB_ROUTES[this.store.edition];
  }

  /** Not held until it has ended: another zone may be opened meanwhile, and submitted too. */
  protected readonly save = () => void this.submission.run();

  protected setWeather(station: HTMLInputElement): void {
    try {
      this.store.edit((draft) => draft.set('weatherlight', station.checked ? '1' : '0'));
    } catch (failure) {
      station.checked = this.weather();
      void this.message.toast(failure);
    }
  }

  protected open({ page }: MenuEntry): void {
    const path = page === LIGHT ? LIGHT_PAGES[this.weather() ? 'station' : 'indoor'] : page;
    this.page.forward(`${this.route}/${path}`);
  }

  protected async cleanConfig(): Promise<void> {
    if (!(await this.page.ask('警报所有配置都会丢失', '是否重置配置？'))) return;
    try {
      this.store.replace(this.policy.newConfig);
      void this.message.toast('所有配置已经清理，请提交后生效');
    } catch (failure) {
      void this.message.mention('重置失败', failureText(failure));
    }
  }

  protected async reload(done?: string): Promise<void> {
    const { reload, replaced } = this.uis;
    if (this.store.isUnsubmitted() && !(await this.page.ask(reload, replaced))) return;
    await this.read(done);
  }

  protected async chooseTemplate(): Promise<void> {
    const isCurrent = this.page.moment();
    const sheet = await this.sheets.create({
      buttons: [
        ...TEMPLATE_ENTRIES.map((text, data) => ({ text, data })),
        { text: '关闭', role: 'cancel' },
      ],
    });
    await sheet.present();
    // The page behind stays hidden from screen readers when another dialog opens before this one is gone.
    const { data: index } = await sheet.onDidDismiss<number>();
    const name = TEMPLATE_ENTRIES[index ?? NaN];
    if (index === undefined || !name || !isCurrent()) return;
    if (index === FROM_CONTROLLER) return this.reload('已切换成本地配置');
    // Parameters reach the next page as they are: a number would be none of the texts that it expects.
    const place = { index: String(index), name, DName: this.page.device().name };
    this.page.forward(`${this.route}/template-config`, place);
  }

  protected onCancelAndReturn(): void {
    this.page.back('/house-detail', { data: localStorage.getItem('session_data') ?? '' });
  }

  /** At the first opening and at each return from a page above. */
  private async enter(): Promise<void> {
    const device = this.page.device();
    this.transfer.cancel();
    try {
      this.store.activate(device);
    } catch (failure) {
      const text = `本地 JSON 配置无法读取：${failureText(failure)}`;
      void this.message.mention('配置格式错误', text);
    }
    if (!this.isOpened() && this.store.isUnsubmitted()) void this.message.toast(this.uis.waiting);
    const mayBeOld = !this.isOpened() && this.policy.needsReading(device);
    this.isOpened.set(true);
    // What was edited stays: before it is sent, it is compared with what the controller has by then.
    const isOld = mayBeOld && !this.store.isEdited();
    // Should the controller not answer, a copy that is known to be old must not be sent in its stead.
    if (isOld && this.store.isLoaded()) this.store.forget();
    if (isOld || !this.store.isLoaded()) return this.read();
    await Promise.all([this.transfer.settle(device), this.checkSignIn()]);
  }

  private async read(done = ''): Promise<void> {
    try {
      const outcome = await this.transfer.read(this.page.device());
      if (!outcome) return;
      if (outcome === 'new') void this.message.toast('未读取到已有配置，已进入新配置状态');
      else if (done) void this.message.mention('提示', done);
    } catch (failure) {
      // The hub stays: a new controller is set up by a reset. Until then there is nothing to be sent.
      return void this.message.mention('配置查询失败', failureText(failure));
    }
    await this.checkSignIn();
  }

  /** A greenhouse controller forgets its users after a while. */
  private async checkSignIn(): Promise<void> {
    const isCurrent = this.page.moment();
    if (!(await this.auth.signInOrLeave(this.page.device(), 'greenhouse', isCurrent))) return;
    const page = this.asked;
    this.asked = undefined;
    if (!page || !isCurrent()) return;
    const between = pagesBetween(page);
    const [parent = ''] = (between.at(-1) ?? this.route).split('?');
    if (liesBefore(parent, deviceQueryParams(this.page.device()))) {
      // After a reload the whole way back is still there, and the hub stands in the page's own place.
      this.location.replaceState(page);
      await this.nav.navigateForward(page, { skipLocationChange: true });
      return;
    }
    // The browser's way back leads through the pages between, which open when they are returned to.
    for (const url of between) this.location.go(url);
    await this.nav.navigateForward(page);
  }
}
