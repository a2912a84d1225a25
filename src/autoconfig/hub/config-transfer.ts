import { Injectable, inject, signal } from '@angular/core';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';
import { ConfigUploadService } from '@core/services/config-upload';
import { DeviceQuery } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { ConfigStore } from '../store/config-store';
import { HUB_POLICIES } from './hub-policy';

/** The zone whose file is meant, whatever page is open when the answer comes. */
export interface Target {
  device: DeviceQuery;
  identity: string;
  file: string;
}

/**
 * Carries whole configurations between the controller and the store. Only the newest exchange counts,
 * and only while its zone is the current one: later answers change nothing.
 */
@Injectable()
export class ConfigTransfer {
  private readonly store = inject(ConfigStore);
  private readonly session = inject(HouseSession);
  private readonly files = inject(ConfigFileQueryService);
  private readonly uploads = inject(ConfigUploadService);
  private readonly policy = HUB_POLICIES[this.store.edition];
  private readonly exchanges = new Latest();

  readonly isRunning = signal(false);

  /** Throws for a device that names no file. */
  locate(device: DeviceQuery): Target {
    const identity = this.store.identityOf(device);
    return { device, identity, file: this.policy.fileOf(device.serial) };
  }

  /** Puts the controller's file into the store. Rejects when that failed and still matters. */
  read({ device, identity, file }: Target): Promise<'loaded' | 'new' | undefined> {
    return this.exchange(identity, async (isCurrent) => {
      try {
        if (this.policy.forgetsBeforeReading && this.store.isLoaded()) this.store.forget();
        const reply = await this.files.query(device.series, device.serial, file);
        if (!isCurrent()) return undefined;
        const text = this.policy.open(reply);
        const isNew = text.trim() === '';
        this.store.replace(isNew ? this.policy.newConfig : text);
        this.policy.setNeedsReading(device, false);
        return isNew ? 'new' : 'loaded';
      } catch (failure) {
        if (!isCurrent()) return undefined;
        this.policy.setNeedsReading(device, true);
        throw failure;
      }
    });
  }

  /** Resolves with the controller's answer; undefined when it comes too late to be shown. */
  upload({ device, identity, file }: Target, text: string): Promise<string | undefined> {
    const { series, serial, usercode } = device;
    return this.exchange(identity, async (isCurrent) => {
      try {
        const answer = await this.uploads.update(series, serial, usercode, text, file);
        if (isCurrent()) return answer;
        this.policy.setNeedsReading(device, true);
      } catch (failure) {
        if (isCurrent()) throw failure;
      }
      return undefined;
    });
  }

  /** Answers still to come are dropped. */
  cancel(): void {
    this.exchanges.cancel();
    this.isRunning.set(false);
  }

  private async exchange<T>(
    identity: string,
    work: (isCurrent: () => boolean) => Promise<T>,
  ): Promise<T> {
    const isNewest = this.exchanges.next();
    this.isRunning.set(true);
    try {
      return await work(() => isNewest() && this.isOnScreen(identity));
    } finally {
      if (isNewest()) this.isRunning.set(false);
    }
  }

  private isOnScreen(identity: string): boolean {
    try {
      return this.store.identityOf(this.session.getDevseSsion()) === identity;
    } catch {
      return false;
    }
  }
}
