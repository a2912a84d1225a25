import { Injectable, inject, signal } from '@angular/core';
import { CommandOrder, commandOrderOf } from '@core/command-order';
import { deviceOf } from '@core/device';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { isFertilizer, isGreenhouse } from '@core/session/site-list';
import { changeFailureText } from '@core/failure';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CloudPage } from '@core/visit';
import { PRIVILEGED_USERS, RELOAD_TOKEN } from '@settings';
import { SignedInUser } from '../account/signed-in-user';
import { DeviceUpgradeService, Product, UpgradeMode } from './device-upgrade.service';
import { EnterpriseAdminService, EnterpriseDeviceRecord } from './enterprise-admin.service';

/** What there is to install: the newest versions by the cloud's list. */
interface LatestVersions {
  house: string;
  garden: string;
}

/** "^" stands in the list for line breaks. Throws when it is no list. */
export function readVersionList(text: string): LatestVersions {
  const list = JSON.parse(text.replace(/\^/g, '')) as Partial<Record<string, unknown>> | null;
  const version = (key: string) => (typeof list?.[key] === 'string' ? list[key] : '');
  return { house: version('house'), garden: version('garden') };
}

/** The order for a device, or why there is none. */
export function upgradeOf(
  type: string,
  targets: { house: string; garden: string },
): { product: Product; version: string } | { refusal: string } {
  if (!isFertilizer(type) && !isGreenhouse(type)) return { refusal: '该类型的设备不能升级' };
  const [product, version, kind] = isFertilizer(type)
    ? (['zazidediviv', targets.garden, '水肥'] as const)
    : (['greenhouse', targets.house, '温室'] as const);
  if (version === '') return { refusal: `请输入要升级到的${kind}目标版本` };
  if (!/^\d+\.\d+\.\d+$/.test(version)) {
    return { refusal: `${kind}版本号错误,需x.x.x如1.0.0` };
  }
  return { product, version };
}

/** The firmware of devices: what there is, what a device gets, and how its last upgrade went. */
@Injectable()
export class Firmware {
  private readonly page = inject(CloudPage);
  private readonly user = inject(SignedInUser);
  private readonly files = inject(ConfigFileQueryService);
  private readonly upgrades = inject(DeviceUpgradeService);
  private readonly enterprises = inject(EnterpriseAdminService);
  private readonly message = inject(AlertToastPresenter);

  /** While they are shown */
  readonly latest = signal<LatestVersions | undefined>(undefined);
  readonly houseTargetVersion = signal('');
  readonly fertilizerVersion = signal('');
  readonly vermsg = signal('');
  private readonly results = new Latest();

  async loadCurrentVersions(): Promise<void> {
    if (this.latest()) {
      this.latest.set(undefined);
      return;
    }
    const found = await this.page.send(
      async (cloud) => readVersionList(await this.files.query(cloud, 'config/ver.json')),
      // The button stays as it is, for another try.
      () => void this.message.toast('未能读取版本信息'),
    );
    if (found) this.latest.set(found.value);
  }

  isUpgrading(device: EnterpriseDeviceRecord): boolean {
    return orderOf(device).isBusy();
  }

  async upgrade(device: EnterpriseDeviceRecord, mode: UpgradeMode): Promise<void> {
    if (!this.mayManage()) return;
    const { serias, type } = device;
    const order = upgradeOf(type, {
      house: this.houseTargetVersion(),
      garden: this.fertilizerVersion(),
    });
    if ('refusal' in order) return this.message.toast(order.refusal);
    const { product, version } = order;
    const answer = await this.page.send(
      () =>
        orderOf(device).start(`${mode} ${version}`, () =>
          this.upgrades.updateDeviceVersion(serias, type, mode, product, version),
        ),
      this.failed('更新版本错误:'),
    );
    if (answer?.value) void this.message.toast(answer.value.value || '命令发送失败');
  }

  async onSeeResult({ serias, type }: EnterpriseDeviceRecord): Promise<void> {
    const isCurrent = this.results.next();
    const result = await this.page.send(
      () => this.upgrades.queryUpgradeResult(serias, type),
      (why) => void this.message.toast(`执行错误:${why}`),
    );
    if (result && isCurrent()) this.vermsg.set(`${serias}:${result.value}`);
  }

  async reloadParam(): Promise<void> {
    if (!this.mayManage()) return;
    if (!RELOAD_TOKEN) return this.message.toast('未设置重装口令');
    const reloaded = await this.page.submit(
      () => this.enterprises.reloadParameters(),
      this.failed('执行异常:'),
    );
    if (reloaded) void this.message.toast('执行成功');
  }

  private mayManage(): boolean {
    const may = PRIVILEGED_USERS.slice(0, 2).includes(this.user.code);
    if (!may) void this.message.toast('您无此权限');
    return may;
  }

  private failed(text: string): (why: string, failure: unknown) => void {
    return (_, failure) => void this.message.toast(changeFailureText(failure, text));
  }
}

function orderOf({ serias: series, type }: EnterpriseDeviceRecord): CommandOrder {
  return commandOrderOf(deviceOf({ series, type }), 'firmware');
}
