import { Injectable, inject, signal } from '@angular/core';
import { CLOUD } from '@core/device';
import { ConfigFileQueryService } from '@core/services/config-files';
import { isFertilizer, isGreenhouse } from '@core/session/site-list';
import { changeFailureText, isGivenUp, notSent } from '@core/failure';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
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
  readonly isBusy = signal(false);

  async loadCurrentVersions(): Promise<void> {
    if (this.latest()) {
      this.latest.set(undefined);
      return;
    }
    try {
      this.latest.set(readVersionList(await this.files.query(CLOUD, 'config/ver.json')));
    } catch {
      // The button stays as it is, for another try.
      void this.message.toast('未能读取版本信息');
    }
  }

  async upgrade({ serias, type }: EnterpriseDeviceRecord, mode: UpgradeMode): Promise<void> {
    if (!this.mayManage()) return;
    const order = upgradeOf(type, {
      house: this.houseTargetVersion(),
      garden: this.fertilizerVersion(),
    });
    if ('refusal' in order) return this.message.toast(order.refusal);
    await this.run('更新版本错误:', async () => {
      const { product, version } = order;
      const answer = await this.upgrades.updateDeviceVersion(serias, type, mode, product, version);
      void this.message.toast(answer || '命令发送失败');
    });
  }

  async onSeeResult({ serias, type }: EnterpriseDeviceRecord): Promise<void> {
    await this.run('执行错误:', async () => {
      const result = await this.upgrades.queryUpgradeResult(serias, type).catch(notSent);
      this.vermsg.set(`${serias}:${result}`);
    });
  }

  async reloadParam(): Promise<void> {
    if (!this.mayManage()) return;
    if (!RELOAD_TOKEN) return this.message.toast('未设置重装口令');
    await this.run('执行异常:', async () => {
      await this.enterprises.reloadParameters();
      void this.message.toast('执行成功');
    });
  }

  private mayManage(): boolean {
    const may = PRIVILEGED_USERS.slice(0, 2).includes(this.user.code);
    if (!may) void this.message.toast('您无此权限');
    return may;
  }

  /** One order at a time */
  private async run(failed: string, work: () => Promise<void>): Promise<void> {
    if (this.isBusy()) return;
    this.isBusy.set(true);
    try {
      await work();
    } catch (failure) {
      if (!isGivenUp(failure)) void this.message.toast(changeFailureText(failure, failed));
    } finally {
      this.isBusy.set(false);
    }
  }
}
