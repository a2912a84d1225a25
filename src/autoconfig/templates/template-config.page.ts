import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { Refusal, changeFailureText, failureText, isAnswerLost, notSent } from '@core/failure';
import { Device } from '@core/device';
import { CloudConfigService, EnterpriseTemplateService } from '@core/services/config-copies';
import { textsOf } from '@core/i18n/language';
import { Reading } from '@core/reading';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { CommandDirective } from '@core/ui/command.directive';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { sendable } from '../file-size';
import { auto_config } from '../hub/auto-config.texts';
import { ConfigStore } from '../store/config-store';
import { LOADED, SCREENS, TemplateScreen, nameFault, readTemplate } from './template-screens';

/** Keeps the configuration under names, and brings a kept one back to be edited and sent. */
@Component({
  selector: 'app-template-config',
  imports: [
    IonContent,
    IonButton,
    CommandDirective,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
  ],
  templateUrl: './template-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './template-config.page.scss'],
  providers: [CONFIG_PAGE, CloudConfigService, EnterpriseTemplateService],
})
export class TemplateConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly collections = {
    enterprise: inject(EnterpriseTemplateService),
    cloud: inject(CloudConfigService),
  };
  protected readonly nav = inject(NavController);

  protected readonly uis = textsOf(auto_config);
  protected readonly title = signal('');
  protected readonly screen = signal<TemplateScreen | undefined>(undefined);
  protected readonly reading = new Reading();
  /** Undefined until the list has been read. */
  protected readonly names = signal<readonly string[] | undefined>(undefined);
  protected readonly selected = signal<string | undefined>(undefined);
  protected readonly configName = signal('');
  private readonly requests = signal(0);
  protected readonly isAsking = computed(() => this.requests() > 0);

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.title.set(query.get('name') ?? '');
        this.screen.set(SCREENS[Number(query.get('index') || NaN)]);
      });
    this.page.whenOpened(() => void this.refresh());
  }

  protected async confirm(): Promise<void> {
    if (this.page.refusesVisitor('游客无此权限')) return;
    const name = this.configName().trim();
    const fault = nameFault(name);
    if (fault) return void this.message.toast(fault);
    let text: string;
    try {
      text = sendable(this.store.text());
    } catch (failure) {
      return void this.message.mention('配置格式错误', failureText(failure));
    }
    const service = this.service();
    await this.change(
      async (device, questions) => {
        // A copy of that name may be a colleague's, and new.
        const names = await service.list(device).catch(notSent);
        const isTaken = names.includes(name);
        if (isTaken && !(await questions.ask('提示', '当前已有相同配置，是否覆盖'))) return false;
        await service.save(device, name, text);
        return true;
      },
      '保存成功',
      (why) => void this.message.mention('模板保存失败', why),
    );
  }

  protected readonly inspect = async (): Promise<void> => {
    const name = this.selected();
    if (name === undefined) return void this.message.toast('请选择要查看的模板配置');
    const loaded = await this.showing(
      this.page.send(
        (device) => this.service().load(device, name),
        (why, failure) => {
          const title = failure instanceof Refusal ? '模板格式错误' : '模板下载失败';
          void this.message.mention(title, why);
        },
      ),
    );
    if (!loaded) return;
    const { replaced } = this.uis;
    if (this.store.isUnsubmitted() && !(await this.page.ask(name, replaced))) return;
    try {
      this.store.replace(readTemplate(loaded.value, this.store));
    } catch (failure) {
      return void this.message.mention('模板格式错误', failureText(failure));
    }
    if (await this.page.ask('操作成功', LOADED[this.store.edition])) this.nav.back();
  };

  protected readonly delete = async (): Promise<void> => {
    if (this.page.refusesVisitor('游客无此权限')) return;
    const name = this.selected();
    if (name === undefined) return void this.message.toast('请选择要删除的模板配置');
    const service = this.service();
    await this.change(
      async (device) => {
        await service.delete(device, name);
        return true;
      },
      '删除删除成功',
      (why) => void this.message.toast(`删除失败:${why}`),
    );
  };

  /** `work` gives whether it has changed anything. Where the answer was lost, the list tells what became of it. */
  private async change(
    work: (device: Device, questions: Questions) => Promise<boolean>,
    done: string,
    failed: (why: string) => void,
  ): Promise<void> {
    let isLost = false;
    const changed = await this.showing(
      this.page.submit(work, (_, failure) => {
        isLost = isAnswerLost(failure);
        failed(changeFailureText(failure));
      }),
    );
    if (changed?.value) void this.message.mention('提示', done);
    if (changed?.value || isLost) await this.refresh();
  }

  protected async refresh(): Promise<void> {
    this.names.set(undefined);
    this.selected.set(undefined);
    // Only what can be chosen is listed.
    if (!this.screen() || this.screen()?.saves) return;
    await this.showing(
      this.reading.read(
        () => this.service().list(this.page.device()),
        (names) => this.names.set(names),
      ),
    );
  }

  private async showing<T>(exchange: Promise<T>): Promise<T> {
    this.requests.update((number) => number + 1);
    try {
      return await exchange;
    } finally {
      this.requests.update((number) => number - 1);
    }
  }

  private service() {
    return this.collections[this.screen()!.collection];
  }
}
