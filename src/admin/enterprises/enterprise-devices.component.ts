import { Component, DestroyRef, computed, inject, input, signal } from '@angular/core';
import { Latest } from '@core/polling';
import { SiteRecord, readSiteList } from '@core/session/site-list';
import { notSent } from '@core/failure';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { SignedInUser } from '../account/signed-in-user';
import {
  EMPTY_DEVICE,
  EnterpriseDevice,
  addressFor,
  changedList,
  deviceFault,
  kindOf,
  withAddresses,
  withoutAddress,
} from './device-list';
import {
  EnterpriseAdminService,
  EnterpriseDeviceRecord,
  ListedDevice,
} from './enterprise-admin.service';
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
  private readonly user = inject(SignedInUser);
  private readonly enterprises = inject(EnterpriseAdminService);
  private readonly changes = inject(EnterpriseChange);
  private readonly message = inject(AlertToastPresenter);
  protected readonly firmware = inject(Firmware);

  readonly enterprise = input.required<string>();

  private readonly queries = new Latest();
  /** Whose devices are listed; nobody's before the first query. */
  private owner?: string;
  private readonly ent_devices = signal<readonly EnterpriseDevice[]>([]);
  /** The list as the cloud had it when the edits began */
  private listed: readonly EnterpriseDevice[] = [];
  private readonly visit = new AbortController();
  protected readonly currentSelectIndex = signal<number | undefined>(undefined);
  protected readonly showEditDevice = signal(false);
  protected readonly form = signal(EMPTY_DEVICE);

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
    { text: '添加设备', run: () => this.showEditDevice.set(true), isMain: false },
    { text: '删除设备', run: () => this.deleteCurrentEnterpriseDeivce(), isDanger: true },
    {
      text: '提交修改',
      run: () => this.submitEnterpriseDevices(),
      disabled: this.changes.isBusy(),
      isMain: true,
    },
  ]);
  protected readonly formActions: readonly RuleAction[] = [
    { text: '保存', run: () => void this.addDeviceToEnterprise() },
    { text: '取消', run: () => this.showEditDevice.set(false) },
  ];
  protected readonly upgradeActions = computed<readonly RuleAction[]>(() => {
    const device = this.chosen();
    if (!device) return [];
    const disabled = this.firmware.isBusy();
    return [
      { text: '升级', run: () => void this.firmware.upgrade(device, 'upgrade'), disabled },
      { text: '强制升级', run: () => void this.firmware.upgrade(device, 'forced'), disabled },
      { text: '上次结果', run: () => void this.firmware.onSeeResult(device), disabled },
    ];
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.visit.abort());
  }

  async inquiryEnterpriseDevices(): Promise<void> {
    this.currentSelectIndex.set(undefined);
    const enterprise = this.enterprise();
    if (!enterprise) return this.message.toast('请选择企业查询');
    const isCurrent = this.queries.next();
    try {
      const devices = await this.enterprises.queryDevices(enterprise);
      if (!isCurrent()) return;
      this.owner = enterprise;
      this.listed = devices;
      this.ent_devices.set(devices);
      this.currentSelectIndex.set(undefined);
    } catch (failure) {
      if (isCurrent()) void this.message.toast(failure);
    }
  }

  protected selectedDeviceType(type: string): void {
    this.form.update((form) => ({ ...form, type, address: addressFor(type, form.address) }));
  }

  protected type(field: keyof ListedDevice, text: string): void {
    this.form.update((form) => ({ ...form, [field]: text }));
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
    this.ent_devices.update((devices) => [...devices, device]);
    this.showEditDevice.set(false);
    this.form.set(EMPTY_DEVICE);
    return true;
  }

  private deleteCurrentEnterpriseDeivce(): void {
    const chosen = this.chosen();
    if (!chosen) {
      void this.message.toast('请选择要删除的设备');
      return;
    }
    this.ent_devices.update((devices) => devices.filter((device) => device !== chosen));
    this.currentSelectIndex.set(undefined);
  }

  /** A list replaces the enterprise's own: it must have come from there. */
  private async submitEnterpriseDevices(): Promise<void> {
    const enterprise = this.enterprise();
    if (!enterprise || enterprise !== this.owner) {
      return this.message.toast('更新错误:请先查询该企业的设备');
    }
    const isTyped = this.showEditDevice() && this.form() !== EMPTY_DEVICE;
    if (isTyped && !this.addDeviceToEnterprise()) return;
    if (!this.isEdited()) return this.message.toast('设备清单没有修改');
    const sites = readSiteList(await this.user.record().catch(() => ''));
    const [before, edited] = [this.listed, this.ent_devices()];
    const texts = withAddresses(edited, sites).flatMap(({ serias, name, address }) => [
      serias,
      name,
      address,
    ]);
    // Another enterprise may be on the screen by the time the cloud answers.
    const show = (present: readonly EnterpriseDeviceRecord[]) => {
      if (enterprise === this.owner) this.rebase(present);
    };
    const outcome = await this.changes.submit(texts, SUBMITTED, async (operator, cloud) => {
      const present = await this.enterprises.queryDevices(enterprise, cloud).catch(notSent);
      const devices = editedList(present, before, edited);
      if (edited.some((device) => !before.includes(device) && !devices.includes(device))) {
        show(present);
        throw new Error('设备已经被加过，不能重复增加');
      }
      if (!(await this.mayReplaceAddresses(devices, sites))) return false;
      await this.enterprises.updateEnterpriseDevices(
        enterprise,
        operator,
        withAddresses(devices, sites),
      );
      show(devices);
      return undefined;
    });
    if (outcome !== 'lost') return;
    const present = await this.enterprises.queryDevices(enterprise).catch(() => undefined);
    if (present) show(present);
  }

  private isEdited(): boolean {
    const devices = this.ent_devices();
    return (
      devices.length !== this.listed.length || devices.some((one) => !this.listed.includes(one))
    );
  }

  /** Does the edits to the list that the cloud has now. */
  private rebase(present: readonly EnterpriseDevice[]): void {
    this.ent_devices.set(editedList(present, this.listed, this.ent_devices()));
    this.listed = present;
    this.currentSelectIndex.set(undefined);
  }

  private async mayReplaceAddresses(
    devices: readonly EnterpriseDevice[],
    sites: readonly SiteRecord[],
  ): Promise<boolean> {
    const unknown = withoutAddress(devices, sites).map(({ serias, name }) => `${name} ${serias}`);
    if (unknown.length === 0) return true;
    const text = ['云端的设备地址无法读取，提交后以下设备将改为默认地址：', ...unknown].join('\n');
    return new Questions(this.message, this.visit.signal).ask('设备地址', text);
  }
}

const editedList = (
  present: readonly EnterpriseDevice[],
  before: readonly EnterpriseDevice[],
  edited: readonly EnterpriseDevice[],
) => changedList(present, before, edited, ({ serias }) => serias);
