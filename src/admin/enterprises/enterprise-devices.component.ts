import { Component, computed, inject, input, signal } from '@angular/core';
import { Peer } from '@core/device';
import { EntryForm } from '@core/open-forms';
import { Reading } from '@core/reading';
import { saveOnto } from '@core/save-onto';
import { SiteRecord, readSiteList } from '@core/session/site-list';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { CloudPage } from '@core/visit';
import { SignedInUser } from '../account/signed-in-user';
import {
  EMPTY_DEVICE,
  EnterpriseDevice,
  addressFor,
  deviceFault,
  editedList,
  kindOf,
  listToSend,
  withAddresses,
  withoutAddress,
} from './device-list';
import { EnterpriseAdminService, ListedDevice } from './enterprise-admin.service';
import { EnterpriseChange, SUBMITTED } from './enterprise-change';
import { Firmware } from './firmware';

/** The devices of an enterprise: the list is edited here and sent as a whole. */
@Component({
  selector: 'app-enterprise-devices',
  imports: [ChoiceComponent, InputFieldComponent, RuleActionsComponent, RuleListComponent],
  template: `
    <app-rule-actions [actions]="listActions()" />

    @if (showEditDevice()) {
      @let device = form();
      <div class="card form">
        <app-choice
          label="设备类型:"
          placeholder="请选择..."
          [choices]="types"
          [value]="device.type"
          (chosen)="selectedDeviceType($event)"
        />
        @for (field of fields; track field.key) {
          <app-input-field
            mode="text"
            [label]="field.label"
            [value]="device[field.key]"
            (typed)="type(field.key, $event)"
          />
        }
        <app-rule-actions [actions]="formActions" />
      </div>
    }

    @if (rows().length > 0) {
      <app-rule-list
        [rows]="rows()"
        [selected]="currentSelectIndex()"
        (opened)="currentSelectIndex.set($event)"
      />
    }
    @if (upgradeActions().length > 0) {
      <app-rule-actions [actions]="upgradeActions()" />
    }
    <p role="status">{{ firmware.vermsg() }}</p>
  `,
  styleUrls: ['../../core/ui/cards.scss', './version.page.scss'],
})
export class EnterpriseDevicesComponent {
  private readonly page = inject(CloudPage);
  private readonly user = inject(SignedInUser);
  private readonly enterprises = inject(EnterpriseAdminService);
  private readonly changes = inject(EnterpriseChange);
  private readonly message = inject(AlertToastPresenter);
  protected readonly firmware = inject(Firmware);

  readonly enterprise = input.required<string>();

  private readonly reading = new Reading();
  /** Whose devices are listed; nobody's before the first query. */
  private owner?: string;
  /** The list as it is edited */
  private readonly list = new EntryForm<{ devices: readonly EnterpriseDevice[] }>(() => ({
    devices: [],
  }));
  private readonly ent_devices = computed(() => this.list.fields().devices);
  protected readonly currentSelectIndex = signal<number | undefined>(undefined);
  protected readonly showEditDevice = signal(false);
  private readonly typed = new EntryForm(() => EMPTY_DEVICE);
  protected readonly form = this.typed.fields;

  protected readonly types = ['0', '1'].map((value) => ({ value, text: kindOf(value) }));
  protected readonly fields = [
    { key: 'serias', label: '设备序列号:' },
    { key: 'name', label: '设备名称:' },
    { key: 'address', label: '设备地址:' },
  ] as const;

  protected readonly rows = computed<readonly RuleRow[]>(() =>
    this.ent_devices().map(({ serias, name, type, version }, entry) => ({
      entry,
      columns: [`${name}[${kindOf(type)}]${serias},版本${version}`],
    })),
  );
  private readonly chosen = computed(() => this.ent_devices()[this.currentSelectIndex() ?? -1]);

  protected readonly listActions = computed<readonly RuleAction[]>(() => [
    { text: '添加设备', run: () => this.openForm(), isMain: false },
    { text: '删除设备', run: () => this.deleteCurrentEnterpriseDeivce(), isDanger: true },
    {
      text: '提交修改',
      run: () => this.submitEnterpriseDevices(),
      disabled: this.page.isSaving(),
      isMain: true,
    },
  ]);
  protected readonly formActions: readonly RuleAction[] = [
    { text: '保存', run: () => void this.addDeviceToEnterprise() },
    { text: '取消', run: () => this.closeForm() },
  ];
  protected readonly upgradeActions = computed<readonly RuleAction[]>(() => {
    const device = this.chosen();
    if (!device) return [];
    const disabled = this.firmware.isUpgrading(device);
    return [
      { text: '升级', run: () => void this.firmware.upgrade(device, 'upgrade'), disabled },
      { text: '强制升级', run: () => void this.firmware.upgrade(device, 'forced'), disabled },
      { text: '上次结果', run: () => void this.firmware.onSeeResult(device) },
    ];
  });

  async inquiryEnterpriseDevices(): Promise<void> {
    this.currentSelectIndex.set(undefined);
    const enterprise = this.enterprise();
    if (!enterprise) return this.message.toast('请选择企业查询');
    await this.reading.read(
      () => this.enterprises.queryDevices(enterprise),
      (devices) => {
        this.owner = enterprise;
        this.list.open({ devices });
        this.currentSelectIndex.set(undefined);
      },
      (why) => void this.message.toast(why),
    );
  }

  /** What the fields kept from the last time is to be saved again. */
  private openForm(): void {
    this.showEditDevice.set(true);
    this.typed.markSaved(EMPTY_DEVICE);
  }

  private closeForm(): void {
    this.showEditDevice.set(false);
    this.typed.markSaved();
  }

  protected selectedDeviceType(type: string): void {
    this.typed.change({ type, address: addressFor(type, this.form().address) });
  }

  protected type(field: keyof ListedDevice, text: string): void {
    this.typed.change({ [field]: text });
  }

  /** False, with the reason shown, when the form holds no device that can be listed. */
  private addDeviceToEnterprise(): boolean {
    const { type, serias, name, address } = this.form();
    const device = {
      type,
      serias: serias.trim(),
      name: name.trim(),
      address: address.trim(),
      version: '',
    };
    const fault = deviceFault(device, this.ent_devices());
    if (fault) {
      void this.message.toast(fault);
      return false;
    }
    this.list.change({ devices: [...this.ent_devices(), device] });
    this.showEditDevice.set(false);
    this.typed.openSilently(EMPTY_DEVICE);
    return true;
  }

  private deleteCurrentEnterpriseDeivce(): void {
    const chosen = this.chosen();
    if (!chosen) {
      void this.message.toast('请选择要删除的设备');
      return;
    }
    this.list.change({ devices: this.ent_devices().filter((device) => device !== chosen) });
    this.currentSelectIndex.set(undefined);
  }

  /** A list replaces the enterprise's own: it must have come from there. */
  private async submitEnterpriseDevices(): Promise<void> {
    const enterprise = this.enterprise();
    if (!enterprise || enterprise !== this.owner) {
      return this.message.toast('更新错误:请先查询该企业的设备');
    }
    const isTyped = this.showEditDevice() && this.typed.isTyped();
    if (isTyped && !this.addDeviceToEnterprise()) return;
    if (!this.list.isChanged()) return this.message.toast('设备清单没有修改');
    const sites = readSiteList(await this.user.record().catch(() => ''));
    const [before, edited] = [this.list.before().devices, this.ent_devices()];
    const texts = withAddresses(edited, sites).flatMap(({ serias, name, address }) => [
      serias,
      name,
      address,
    ]);
    const saved = await this.changes.submit(
      this.list,
      texts,
      SUBMITTED,
      (operator, cloud, questions) =>
        saveOnto<readonly EnterpriseDevice[], Peer>(
          cloud,
          {
            path: `devices of ${enterprise}`,
            read: (cloud) => this.enterprises.queryDevices(enterprise, cloud),
            merge: (present) => ({ file: listToSend(present, before, edited) }),
            text: (devices) =>
              devices.map(({ serias, name, type }) => [serias, name, type].join()).join('|'),
            mayWrite: (devices) => this.mayReplaceAddresses(devices, sites, questions),
            write: (_, devices) => {
              const list = withAddresses(devices, sites);
              return this.enterprises.updateEnterpriseDevices(enterprise, operator, list);
            },
          },
          questions,
        ),
      () => void this.readAgain(enterprise),
    );
    if (saved) this.rebase(enterprise, saved.file);
  }

  private async readAgain(enterprise: string): Promise<void> {
    const present = await this.page.send(() => this.enterprises.queryDevices(enterprise));
    if (present) this.rebase(enterprise, present.value);
  }

  /** Does the edits to the list that the cloud has now. Another enterprise may be on the screen by then. */
  private rebase(enterprise: string, present: readonly EnterpriseDevice[]): void {
    if (enterprise !== this.owner) return;
    const devices = editedList(present, this.list.before().devices, this.ent_devices());
    this.list.openSilently({ devices: present });
    this.list.change({ devices });
    this.currentSelectIndex.set(undefined);
  }

  private async mayReplaceAddresses(
    devices: readonly EnterpriseDevice[],
    sites: readonly SiteRecord[],
    questions: Questions,
  ): Promise<boolean> {
    const unknown = withoutAddress(devices, sites).map(({ serias, name }) => `${name} ${serias}`);
    if (unknown.length === 0) return true;
    const text = ['云端的设备地址无法读取，提交后以下设备将改为默认地址：', ...unknown].join('\n');
    return questions.ask('设备地址', text);
  }
}
