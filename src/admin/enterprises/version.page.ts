import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Reading } from '@core/reading';
import { ConfigFileQueryService } from '@core/services/config-files';
import { notSent } from '@core/failure';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { WayBack } from '@core/way-back';
import { SignedInUser } from '../account/signed-in-user';
import { changedList, usersIn } from './device-list';
import { DeviceUpgradeService } from './device-upgrade.service';
import { EnterpriseAdminService, EnterpriseRecord } from './enterprise-admin.service';
import { EnterpriseChange, SUBMITTED } from './enterprise-change';
import { EnterpriseDevicesComponent } from './enterprise-devices.component';
import { Firmware } from './firmware';

/** An enterprise being added or edited. The edited one is that which was chosen when the form opened. */
interface EnterpriseForm {
  readonly mode: 'add' | 'edit';
  readonly current: string;
}

/** Enterprises with their devices and users, and the firmware of the devices. */
@Component({
  selector: 'app-version',
  imports: [
    IonContent,
    ChoiceComponent,
    EnterpriseDevicesComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
  ],
  providers: [
    TransportService,
    ConfigFileQueryService,
    DeviceUpgradeService,
    EnterpriseAdminService,
    EnterpriseChange,
    Firmware,
  ],
  templateUrl: './version.page.html',
  styleUrls: ['../../core/ui/cards.scss', './version.page.scss'],
})
export class VersionPage {
  private readonly user = inject(SignedInUser);
  private readonly enterprises = inject(EnterpriseAdminService);
  private readonly changes = inject(EnterpriseChange);
  private readonly message = inject(AlertToastPresenter);
  private readonly wayBack = inject(WayBack);
  protected readonly firmware = inject(Firmware);
  private readonly devices = viewChild.required(EnterpriseDevicesComponent);

  protected readonly reading = new Reading();
  private readonly userent = signal<readonly EnterpriseRecord[]>([]);
  protected readonly cur_ent = signal('');
  protected readonly showEditEnterprise = signal<EnterpriseForm | undefined>(undefined);
  protected readonly edit_ent_code = signal('');
  protected readonly edit_ent_name = signal('');
  protected readonly current_users = signal('');
  protected readonly current_admins = signal('');
  private readonly lists = { user: this.current_users, admin: this.current_admins };

  protected readonly choices = computed(() =>
    this.userent().map(({ id, name }) => ({ value: id, text: `${id}-${name}` })),
  );
  protected readonly firmwareActions = computed<readonly RuleAction[]>(() => [
    { text: '重装参数', run: () => void this.firmware.reloadParam(), isMain: false },
    {
      text: this.firmware.latest() ? '关闭版本信息' : '查询版本信息',
      run: () => void this.firmware.loadCurrentVersions(),
    },
  ]);
  protected readonly enterpriseActions: readonly RuleAction[] = [
    { text: '查询', run: () => void this.devices().inquiryEnterpriseDevices() },
    { text: '添加企业', run: () => this.addEnterprise() },
    { text: '修改企业', run: () => this.updateEnterprise() },
  ];
  protected readonly formActions = computed<readonly RuleAction[]>(() => [
    { text: '保存', run: () => this.saveEnterprise(), disabled: this.changes.isBusy() },
    { text: '取消', run: () => this.showEditEnterprise.set(undefined) },
  ]);
  protected readonly userActions = computed<readonly RuleAction[]>(() => {
    const disabled = this.changes.isBusy();
    return [
      {
        text: '提交管理员',
        run: () => this.submitUsers('admin'),
        disabled,
      },
      {
        text: '提交用户',
        run: () => this.submitUsers('user'),
        disabled,
        isMain: true,
      },
    ];
  });

  constructor() {
    void this.load();
  }

  protected async load(): Promise<void> {
    await this.reading.read(
      () => this.enterprises.queryEnterprises(this.user.code),
      (enterprises) => this.take(enterprises),
    );
  }

  protected onBack(): void {
    this.wayBack.to('/home-page');
  }

  protected enterpriseChanged(id: string): void {
    this.cur_ent.set(id);
    const enterprise = this.userent().find((one) => one.id === id);
    this.current_users.set(enterprise?.user ?? '');
    this.current_admins.set(enterprise?.admin ?? '');
  }

  private addEnterprise(): void {
    this.showEditEnterprise.set({ mode: 'add', current: this.cur_ent() });
  }

  private updateEnterprise(): void {
    const enterprise = this.userent().find(({ id }) => id === this.cur_ent());
    if (!enterprise) {
      void this.message.toast('请选择企业修改');
      return;
    }
    this.edit_ent_code.set(enterprise.id);
    this.edit_ent_name.set(enterprise.name);
    this.showEditEnterprise.set({ mode: 'edit', current: enterprise.id });
  }

  private async saveEnterprise(): Promise<void> {
    const form = this.showEditEnterprise();
    if (!form) return;
    const id = this.edit_ent_code().trim();
    const name = this.edit_ent_name().trim();
    if (!id) return this.message.toast('请输入企业ID');
    if (!name) return this.message.toast('请输入企业名称');
    const outcomes = {
      done: '执行成功，请重新加载',
      refused: '执行失败:',
      failed: '执行异常:',
    };
    const outcome = await this.changes.submit([id, name], outcomes, (operator) =>
      this.enterprises.updateEnterprise(id, name, form.current, form.mode, operator),
    );
    if (outcome === 'lost') await this.load();
  }

  private async submitUsers(role: 'user' | 'admin'): Promise<void> {
    const enterprise = this.cur_ent();
    const listed = this.userent().find(({ id }) => id === enterprise);
    const before = usersIn(listed?.[role] ?? '');
    const typed = usersIn(this.lists[role]());
    const outcome = await this.changes.submit(typed, SUBMITTED, async (operator, cloud) => {
      const present = await this.enterprises.queryEnterprises(operator, cloud).catch(notSent);
      const there = present.find(({ id }) => id === enterprise);
      if (!there) throw new Error('没有找到该企业');
      const codes = changedList(usersIn(there[role]), before, typed, (code) => code);
      if (role === 'user') {
        await this.enterprises.updateEnterpriseUsers(enterprise, operator, codes);
      } else {
        await this.enterprises.updateEnterpriseAdmins(enterprise, operator, codes);
      }
      // Whoever chooses the enterprise again must not send the former users back.
      this.take(present.map((one) => (one === there ? { ...one, [role]: codes.join('/') } : one)));
    });
    if (outcome === 'lost') await this.load();
  }

  /** Whom the user has added or taken out on the screen stays so in the lists that the cloud has now. */
  private take(enterprises: readonly EnterpriseRecord[]): void {
    const [before, present] = [this.userent(), enterprises].map((list) =>
      list.find(({ id }) => id === this.cur_ent()),
    );
    this.userent.set(enterprises);
    if (!before || !present) return;
    for (const role of ['user', 'admin'] as const) {
      const [old, now] = [usersIn(before[role]), usersIn(present[role])];
      this.lists[role].update((typed) =>
        changedList(now, old, usersIn(typed), (code) => code).join('/'),
      );
    }
  }
}
