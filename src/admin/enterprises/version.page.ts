import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Reading } from '@core/reading';
import { ConfigFileQueryService } from '@core/services/config-files';
import { Peer } from '@core/device';
import { EntryForm } from '@core/open-forms';
import { saveOnto } from '@core/save-onto';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { CLOUD_PAGE, CloudPage } from '@core/visit';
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

const ROLES = ['user', 'admin'] as const;
type Role = (typeof ROLES)[number];

/** Codes of users, with "/" between them */
const newCodes = () => new EntryForm(() => ({ codes: '' }));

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
    CLOUD_PAGE,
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
  private readonly page = inject(CloudPage);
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
  protected readonly edited = new EntryForm(() => ({ id: '', name: '' }));
  /** Who may see the devices of the chosen enterprise, and who may change their list */
  protected readonly lists = { user: newCodes(), admin: newCodes() };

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
    { text: '保存', run: () => this.saveEnterprise(), disabled: this.page.isSaving() },
    { text: '取消', run: () => this.closeForm() },
  ]);
  protected readonly userActions = computed<readonly RuleAction[]>(() => {
    const disabled = this.page.isSaving();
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
    this.page.whenOpened(() => void this.load());
  }

  protected async load(): Promise<void> {
    await this.reading.read(
      () =>
        this.page.readToEdit((cloud) => this.enterprises.queryEnterprises(this.user.code, cloud)),
      (enterprises) => this.take(enterprises),
    );
  }

  protected onBack(): void {
    this.wayBack.to('/home-page');
  }

  protected enterpriseChanged(id: string): void {
    this.cur_ent.set(id);
    const enterprise = this.userent().find((one) => one.id === id);
    for (const role of ROLES) this.lists[role].open({ codes: enterprise?.[role] ?? '' });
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
    this.edited.open({ id: enterprise.id, name: enterprise.name });
    this.showEditEnterprise.set({ mode: 'edit', current: enterprise.id });
  }

  /** The fields keep what they hold for the next time, but nobody expects that to be saved. */
  private closeForm(): void {
    this.showEditEnterprise.set(undefined);
    this.edited.markSaved();
  }

  private async saveEnterprise(): Promise<void> {
    const form = this.showEditEnterprise();
    if (!form) return;
    const [id, name] = [this.edited.fields().id.trim(), this.edited.fields().name.trim()];
    if (!id) return this.message.toast('请输入企业ID');
    if (!name) return this.message.toast('请输入企业名称');
    const outcomes = {
      done: '执行成功，请重新加载',
      refused: '执行失败:',
      failed: '执行异常:',
    };
    const send = async (operator: string) => {
      await this.enterprises.updateEnterprise(id, name, form.current, form.mode, operator);
      return true;
    };
    await this.changes.submit(this.edited, [id, name], outcomes, send, () => void this.load());
  }

  private async submitUsers(role: Role): Promise<void> {
    const enterprise = this.cur_ent();
    const list = this.lists[role];
    const [before, typed] = [usersIn(list.before().codes), usersIn(list.fields().codes)];
    const saved = await this.changes.submit(
      list,
      typed,
      SUBMITTED,
      (operator, cloud, questions) => {
        const read = async (cloud: Peer) => {
          const present = await this.enterprises.queryEnterprises(operator, cloud);
          const there = present.find(({ id }) => id === enterprise);
          if (!there) throw new Error('没有找到该企业');
          return usersIn(there[role]);
        };
        const merge = (present: readonly string[]) => ({
          file: changedList(present, before, typed, (code) => code),
        });
        const text = (codes: readonly string[]) => codes.join('/');
        const write = (_: Peer, codes: readonly string[]) =>
          role === 'user'
            ? this.enterprises.updateEnterpriseUsers(enterprise, operator, codes)
            : this.enterprises.updateEnterpriseAdmins(enterprise, operator, codes);
        const path = `${role} of ${enterprise}`;
        return saveOnto(cloud, { path, read, merge, text, write }, questions);
      },
      () => void this.load(),
    );
    if (!saved) return;
    // Whoever chooses the enterprise again must not send the former users back.
    const codes = saved.file.join('/');
    this.take(
      this.userent().map((one) => (one.id === enterprise ? { ...one, [role]: codes } : one)),
    );
  }

  /** Whom the user has added or taken out on the screen stays so in the lists that the cloud has now. */
  private take(enterprises: readonly EnterpriseRecord[]): void {
    this.userent.set(enterprises);
    const present = enterprises.find(({ id }) => id === this.cur_ent());
    if (!present) return;
    for (const role of ROLES) {
      const list = this.lists[role];
      const [before, typed] = [usersIn(list.before().codes), usersIn(list.fields().codes)];
      const codes = list.isTyped()
        ? changedList(usersIn(present[role]), before, typed, (code) => code).join('/')
        : present[role];
      list.markSaved({ codes: present[role] });
      list.change({ codes });
    }
  }
}
