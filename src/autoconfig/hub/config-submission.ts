import { Injectable, inject } from '@angular/core';
import { CutReply } from '@core/codec/packed-message';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import {
  AlertToastPresenter,
  changeFailureText,
  failureText,
  isAnswerLost,
} from '@core/ui/alert-toast-presenter';
import { sendable } from '../file-size';
import { ConfigDraft } from '../store/config-draft';
import { ConfigStore } from '../store/config-store';
import { auto_config } from './auto-config.texts';
import { ConfigTransfer, DamagedConfig } from './config-transfer';
import { HUB_POLICIES } from './hub-policy';

/** Writes the whole configuration to the controller, and over nobody else's changes unasked. */
@Injectable()
export class ConfigSubmission {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(DevicePage);
  private readonly transfer = inject(ConfigTransfer);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = HUB_POLICIES[this.store.edition];
  private readonly uis = textsOf(auto_config);

  async run(): Promise<void> {
    if (this.transfer.isRunning()) return void this.message.toast('配置装载中，请稍候再提交');
    const device = this.page.device();
    if (!this.store.isOf(device) || !this.store.isLoaded()) {
      return void this.message.toast('尚未读取到设备的配置，不能提交，请重新装入配置');
    }
    const fault = this.policy.findFault(this.store);
    if (fault) return void this.message.mention(fault.title, fault.text);

    const there = await this.compare(device);
    if (there) await this.send(device, there.version);
  }

  /** The version that the device has now; undefined when nothing is to be sent. */
  private async compare(device: Device): Promise<{ version?: string } | undefined> {
    const isCurrent = this.page.moment();
    let text: string | undefined;
    try {
      text = await this.transfer.look(device);
    } catch (failure) {
      const why = failureText(failure);
      if (!(failure instanceof DamagedConfig)) {
        return void this.message.mention('提示', this.uis.notCompared + why);
      }
      const isReplaced = await this.page.ask(
        this.uis.damaged,
        `${why}\n${this.uis.replaceDamaged}`,
      );
      return isReplaced ? {} : undefined;
    }
    if (text === undefined || !isCurrent()) return void this.page.tellNotSent(device);

    const version = this.store.parse(text).get('version');
    if (this.store.isUpToDate(text)) return { version };
    const versions = [this.store.originalVersion(), version];
    const event = versions.reduce<string>(
      (all, one) => all.replace('#', one ?? '-'),
      this.uis.changed,
    );
    const whose = await this.page.askWhoseStays(event);
    if (whose === 'theirs') this.take(text);
    return whose === 'mine' ? { version } : undefined;
  }

  private take(text: string): void {
    try {
      this.transfer.take(text);
      void this.message.toast(this.uis.taken);
    } catch (failure) {
      void this.message.mention('配置格式错误', failureText(failure));
    }
  }

  private async send(device: Device, versionThere?: string): Promise<void> {
    const complete = (draft: ConfigDraft) => {
      this.policy.complete(draft, versionThere);
      draft.set('weatherlight', draft.get('weatherlight') === '1' ? '1' : '0');
    };
    let text: string;
    let file: string;
    try {
      text = this.store.text(complete);
      file = sendable(this.policy.seal(text));
      this.store.noteSent(text);
    } catch (failure) {
      return void this.message.mention('配置格式错误', failureText(failure));
    }
    try {
      const answer = await this.transfer.upload(device, file);
      if (answer === '') throw new CutReply();
      if (answer === 'Sok') this.keepSent(device, text, complete);
      else if (answer !== undefined) void this.message.mention('失败', answer);
    } catch (failure) {
      // Whether it has arrived is to be seen on the device.
      const there = isAnswerLost(failure)
        ? await this.transfer.look(device).catch(() => null)
        : null;
      if (there === undefined) return;
      if (there !== null && this.store.parse(there).toText() === text) {
        return this.keepSent(device, text, complete);
      }
      const failed = '更新失败';
      const why =
        there === null ? changeFailureText(failure, failed) : failed + failureText(failure);
      void this.message.mention('提示', why);
    }
  }

  private keepSent(device: Device, text: string, complete: (draft: ConfigDraft) => void): void {
    try {
      this.store.edit(complete);
      this.store.noteTaken(text);
      this.policy.setNeedsReading(device, false);
      void this.message.mention('提示', '更新成功!');
    } catch (failure) {
      this.policy.setNeedsReading(device, true);
      const why = failureText(failure);
      const told = `设备端更新成功，但本地 JSON 缓存保存失败；下次进入将重新读取设备配置：${why}`;
      void this.message.mention('设备已更新', told);
    }
  }
}
