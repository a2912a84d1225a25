import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import {
  CloudConfigService,
  CopyReply,
  EnterpriseTemplateService,
} from '@core/services/config-copies';
import { readDeviceQuery } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { sendable } from '../file-size';
import { ConfigStore } from '../store/config-store';
import { LOADED, SCREENS, TemplateScreen, nameFault } from './template-screens';

/** Keeps the configuration under names, and brings a kept one back to be edited and sent. */
@Component({
  selector: 'app-template-config',
  imports: [IonContent, IonButton, InputFieldComponent, PageHeaderComponent],
  templateUrl: './template-config.page.html',
  styleUrls: ['../../core/ui/cards.scss', './template-config.page.scss'],
  providers: [TransportService, CloudConfigService, EnterpriseTemplateService],
})
export class TemplateConfigPage {
  private readonly store = inject(ConfigStore);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly collections = {
    enterprise: inject(EnterpriseTemplateService),
    cloud: inject(CloudConfigService),
  };
  protected readonly nav = inject(NavController);

  protected readonly title = signal('');
  protected readonly screen = signal<TemplateScreen | undefined>(undefined);
  /** Undefined until the list has been read. */
  protected readonly names = signal<readonly string[] | undefined>(undefined);
  protected readonly selected = signal<string | undefined>(undefined);
  protected readonly configName = signal('');
  private isBusy = false;

  constructor() {
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => void this.start(query));
  }

  /** A second tap must not delete what is gone, or leave the hub together with this page. */
  protected async once(action: 'confirm' | 'inspect' | 'delete'): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      await this[action]();
    } finally {
      this.isBusy = false;
    }
  }

  private async confirm(): Promise<void> {
    if (this.session.isVisitor()) return void this.message.toast('游客无此权限');
    const name = this.configName().trim();
    const fault = nameFault(name);
    if (fault) return void this.message.toast(fault);
    try {
      // Without the list a copy of that name would be lost unasked.
      const names = this.names() ?? (await this.list());
      const isTaken = names.includes(name);
      if (isTaken && !(await this.message.OkCancel('提示', '当前已有相同配置，是否覆盖'))) return;
    } catch (failure) {
      return void this.message.mention('模板保存失败', failureText(failure));
    }
    await this.save(name);
  }

  private async inspect(): Promise<void> {
    const name = this.selected();
    if (name === undefined) return void this.message.toast('请选择要查看的模板配置');
    let reply: CopyReply | undefined;
    try {
      reply = await this.onSameDevice(() => this.service().load(name));
    } catch (failure) {
      return void this.message.mention('模板下载失败', failureText(failure));
    }
    if (!reply) return;
    try {
      if (reply.responseCode !== '00') throw reply.text || `code=${reply.responseCode}`;
      this.store.replace(reply.text);
    } catch (failure) {
      return void this.message.mention('模板格式错误', failureText(failure));
    }
    if (await this.message.OkCancel('操作成功', LOADED[this.store.edition])) this.nav.back();
  }

  private async delete(): Promise<void> {
    if (this.session.isVisitor()) return void this.message.toast('游客无此权限');
    const name = this.selected();
    if (name === undefined) return void this.message.toast('请选择要删除的模板配置');
    try {
      const { responseCode } = await this.service().delete(name);
      if (responseCode !== '00') return void this.message.toast('删除失败');
    } catch (failure) {
      return void this.message.toast(`删除失败:${failureText(failure)}`);
    }
    await this.refresh();
    void this.message.mention('提示', '删除删除成功');
  }

  private async start(query: ParamMap): Promise<void> {
    this.title.set(query.get('name') ?? '');
    this.screen.set(SCREENS[Number(query.get('index') || NaN)]);
    try {
      this.store.activate({ ...readDeviceQuery(query), name: query.get('DName') ?? '' });
    } catch {
      // The store refuses to hand out a configuration then, and says why.
    }
    await this.refresh();
  }

  private async save(name: string): Promise<void> {
    let text: string;
    try {
      text = sendable(this.store.text());
    } catch (failure) {
      return void this.message.mention('配置格式错误', failureText(failure));
    }
    try {
      const reply = await this.onSameDevice(() => this.service().save(name, text));
      if (!reply) return;
      if (reply.responseCode !== '00') return void this.message.toast('保存失败');
    } catch (failure) {
      return void this.message.mention('模板保存失败', failureText(failure));
    }
    await this.refresh();
    void this.message.mention('提示', '保存成功');
  }

  private async refresh(): Promise<void> {
    this.names.set(undefined);
    this.selected.set(undefined);
    if (!this.screen()) return;
    await this.list().catch((failure) => this.message.toast(failure));
  }

  private async list(): Promise<readonly string[]> {
    const names = await this.service().list();
    this.names.set(names);
    return names;
  }

  private service() {
    return this.collections[this.screen()!.collection];
  }

  /** An answer for a device that is no longer the current one is dropped. */
  private async onSameDevice<T>(request: () => Promise<T>): Promise<T | undefined> {
    const identity = this.store.identityOf(this.session.getDevseSsion());
    const reply = await request();
    if (this.store.identityOf(this.session.getDevseSsion()) === identity) return reply;
    void this.message.mention('操作已取消', '设备已切换，模板结果未写入当前设备');
    return undefined;
  }
}
