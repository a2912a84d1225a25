import { Injectable, computed, inject, signal } from '@angular/core';
import { CutReply, failureText } from '@core/failure';
import { Device, forChange } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { ConfigUploadService } from '@core/services/config-upload';
import { changesEnded, isChanging } from '@core/transport/changes';
import { ConfigStore } from '../store/config-store';
import { auto_config } from './auto-config.texts';
import { HUB_POLICIES } from './hub-policy';

const SENDING = '正在提交...';

/** The controller's file has come whole, and is no configuration. */
export class DamagedConfig extends Error {}

/**
 * Carries whole configurations between the controller and the store. Only the newest exchange counts,
 * and only while the store still holds its zone: later answers change nothing.
 */
@Injectable()
export class ConfigTransfer {
  private readonly store = inject(ConfigStore);
  private readonly files = inject(ConfigFileQueryService);
  private readonly uploads = inject(ConfigUploadService);
  private readonly policy = HUB_POLICIES[this.store.edition];
  private readonly exchanges = new Latest();

  /** What is under way, in words; empty when nothing is. */
  readonly step = signal('');
  readonly isRunning = computed(() => this.step() !== '');

  /** Puts the controller's file into the store. Rejects when that failed and still matters. */
  read(device: Device): Promise<'loaded' | 'new' | undefined> {
    return this.exchange(device, '配置装载中...', async (isCurrent) => {
      try {
        // What is still on its way there is to be in it.
        await changesEnded(device);
        if (!isCurrent()) return undefined;
        const text = await this.fetch(device);
        if (!isCurrent()) return undefined;
        this.store.load(text);
        this.policy.setNeedsReading(device, false);
        return text === this.policy.newConfig ? 'new' : 'loaded';
      } catch (failure) {
        if (!isCurrent()) return undefined;
        this.policy.setNeedsReading(device, true);
        throw failure;
      }
    });
  }

  /** Until the controller has all that it was sent, whoever comes back shall not send more. */
  async settle(device: Device): Promise<void> {
    if (isChanging(device)) await this.exchange(device, SENDING, () => changesEnded(device));
  }

  /**
   * Runs a submission, which goes on whatever is opened meanwhile. `show` tells its steps as long as they matter.
   */
  submit<T>(device: Device, work: (show: (step: string) => void) => Promise<T>): Promise<T> {
    return this.exchange(device, textsOf(auto_config).comparing, (isCurrent) =>
      work((step) => isCurrent() && this.step.set(step)),
    );
  }

  /** Resolves with the controller's answer. */
  upload(device: Device, text: string, show: (step: string) => void): Promise<string> {
    show(SENDING);
    return this.uploads.update(device, text, this.policy.fileOf(device.serial), show);
  }

  /** Answers still to come are dropped. */
  cancel(): void {
    this.exchanges.cancel();
    this.step.set('');
  }

  /** The controller's configuration; a new one when it has none. */
  async fetch(device: Device): Promise<string> {
    // The pages above the hub wait for it, too.
    const { fileOf, hasEnd } = this.policy;
    const reply = await this.files
      .queryWhole(forChange(device), fileOf(device.serial), hasEnd)
      .catch((failure: unknown) => {
        throw failure === 'timeout' ? new Error(textsOf(auto_config).silent) : failure;
      });
    const text = this.policy.open(reply);
    if (text.trim() === '') return this.policy.newConfig;
    try {
      // A controller may itself hold half a file: written back, it would be taken for the whole.
      if (!hasEnd(reply)) throw new CutReply();
      this.store.parse(text);
    } catch (failure) {
      throw new DamagedConfig(failureText(failure));
    }
    return text;
  }

  private async exchange<T>(
    device: Device,
    step: string,
    work: (isCurrent: () => boolean) => Promise<T>,
  ): Promise<T> {
    const isNewest = this.exchanges.next();
    this.step.set(step);
    try {
      return await work(() => isNewest() && this.store.isOf(device));
    } finally {
      if (isNewest()) this.step.set('');
    }
  }
}
