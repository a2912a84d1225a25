import { Component, OnDestroy, computed, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { ConfigUploadService } from '@core/services/config-upload';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { BusyComponent } from '@core/ui/busy.component';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { IconComponent } from '@core/ui/icon.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { sendable } from '../file-size';
import { HUB_ROUTES } from '../hub-routes';
import { ConfigDraft, ConfigStore } from '../store/config-store';
import { auto_config } from './auto-config.texts';
import { ConfigTransfer } from './config-transfer';
import { HUB_POLICIES } from './hub-policy';
import { FROM_CONTROLLER, LIGHT, LIGHT_PAGES, MENU, MenuEntry, TEMPLATE_ENTRIES } from './menu';

const DOUBLE_TAP_MS = 600;

/**
 * Reads a controller's configuration whole, opens the pages that edit it, and writes it back whole.
 * It stays alive beneath those pages.
 */
@Component({
  selector: 'app-auto-config',
  imports: [IonContent, IonButton, BusyComponent, IconComponent, PageHeaderComponent],
  templateUrl: './auto-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './auto-config.page.scss'],
  providers: [DEVICE_PAGE, ConfigUploadService, DeviceAuthService, ConfigTransfer],
})
export class AutoConfigPage implements OnDestroy {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(DevicePage);
  private readonly transfer = inject(ConfigTransfer);
  private readonly auth = inject(DeviceAuthService);
  private readonly message = inject(AlertToastPresenter);
  private readonly sheets = inject(ActionSheetController);
  private readonly nav = inject(NavController);

  private readonly policy = HUB_POLICIES[this.store.edition];
  private readonly route = `/${HUB_ROUTES[this.store.edition]}`;
  /** The configuration was opened for this device: what was edited since is not read over. */
  private readonly isOpened = this.page.perDevice(() => false);
  /** Address of the page that was to be opened when the hub came in between. */
  private asked?: string;
  private enteredAt = 0;

  protected readonly uis = textsOf(auto_config);
  protected readonly menu = MENU;
  protected readonly isLoading = this.transfer.isRunning;
  protected readonly step = this.transfer.step;
  protected readonly isShowDangerRow = signal(false);
  private readonly storedWeather = computed(() => this.store.get('weatherlight') === '1');
  /** Not stored before it is sent; a page that stores another choice wins, and so does a new configuration. */
  protected readonly weather = linkedSignal({
    source: () => ({ stored: this.storedWeather(), source: this.store.source() }),
    computation: ({ stored }) => stored,
  });

  constructor() {
    const router = inject(Router);
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.asked = router.currentNavigation()?.extras.info as string | undefined;
      });
    this.page.whenOpened(() => void this.enter());
  }

  /** However the hub is left, the next visit reads the controller again: others may have changed it. */
  ngOnDestroy(): void {
    this.transfer.cancel();
    if (this.store.isOf(this.page.device()) && this.store.isLoaded()) this.store.forget();
  }

  protected open({ page }: MenuEntry): void {
    const path = page === LIGHT ? LIGHT_PAGES[this.weather() ? 'station' : 'indoor'] : page;
    this.page.forward(`${this.route}/${path}`);
  }

  protected async submitAndActive(): Promise<void> {
    if (this.isLoading()) return void this.message.toast('配置装载中，请稍候再提交');
    const device = this.page.device();
    if (!this.store.isOf(device) || !this.store.isLoaded()) {
      return void this.message.toast('尚未读取到设备的配置，不能提交，请重新装入配置');
    }
    const fault = this.policy.findFault(this.store);
    if (fault) return void this.message.mention(fault.title, fault.text);

    const weather = this.weather();
    const complete = (draft: ConfigDraft) => {
      this.policy.complete(draft);
      draft.set('weatherlight', weather ? '1' : '0');
    };
    let text: string;
    try {
      text = sendable(this.policy.seal(this.store.text(complete)));
    } catch (failure) {
      return void this.message.mention('配置格式错误', failureText(failure));
    }
    try {
      const answer = await this.transfer.upload(device, text);
      if (answer === 'Sok') this.keepSent(complete);
      else if (answer !== undefined) void this.message.mention('失败', answer);
    } catch (failure) {
      void this.message.mention('提示', `更新失败${failureText(failure)}`);
    }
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

  protected onReloadConfig(): void {
    void this.read();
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
    if (index === FROM_CONTROLLER) return this.read('已切换成本地配置');
    // Parameters reach the next page as they are: a number would be none of the texts that it expects.
    const place = { index: String(index), name, DName: this.page.device().name };
    this.page.forward(`${this.route}/template-config`, place);
  }

  protected onCancelAndReturn(): void {
    // A double tap that closes the page above ends here: it must not drop what was just edited.
    if (performance.now() - this.enteredAt < DOUBLE_TAP_MS) return;
    this.transfer.cancel();
    this.page.back('/house-detail', { data: localStorage.getItem('session_data') ?? '' });
  }

  /** At the first opening and at each return from a page above. */
  private async enter(): Promise<void> {
    this.enteredAt = performance.now();
    const device = this.page.device();
    this.transfer.cancel();
    try {
      this.store.activate(device);
    } catch (failure) {
      const text = `本地 JSON 配置无法读取：${failureText(failure)}`;
      void this.message.mention('配置格式错误', text);
    }
    const isOld = !this.isOpened() && this.policy.needsReading(device);
    this.isOpened.set(true);
    // Should the controller not answer, a copy that is known to be old must not be sent in its stead.
    if (isOld && this.store.isLoaded()) this.store.forget();
    if (isOld || !this.store.isLoaded()) await this.read();
    else await this.checkSignIn();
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

  private keepSent(complete: (draft: ConfigDraft) => void): void {
    const device = this.page.device();
    try {
      this.store.edit(complete);
      this.policy.setNeedsReading(device, false);
      void this.message.mention('提示', '更新成功!');
    } catch (failure) {
      this.policy.setNeedsReading(device, true);
      const text = `设备端更新成功，但本地 JSON 缓存保存失败；下次进入将重新读取设备配置：${failureText(failure)}`;
      void this.message.mention('设备已更新', text);
    }
  }

  /** A greenhouse controller forgets its users after a while. */
  private async checkSignIn(): Promise<void> {
    const isCurrent = this.page.moment();
    if (!(await this.auth.signInOrLeave(this.page.device(), 'greenhouse', isCurrent))) return;
    const page = this.asked;
    this.asked = undefined;
    if (page && isCurrent()) await this.nav.navigateForward(page);
  }
}
