import { Injectable } from '@angular/core';
import { Device, deviceKey } from '@core/device';
import { ConfigStore, storeInSession } from './config-store';
import { JsonConfig } from './json-config';

/** The pro edition's configuration: a JSON document, kept for each device and zone apart. */
@Injectable({ providedIn: 'root' })
export class ProConfigStore extends ConfigStore {
  readonly edition = 'pro';
  protected readonly place = 'auto_config_json_v1';

  identityOf(device: Device): string {
    // A local controller goes by no series, but by its address.
    const parts = [device.usercode, deviceKey(device), device.serial];
    if (parts.some((part) => part.trim() === '')) {
      throw new Error('缺少设备会话，无法读写 JSON 配置缓存');
    }
    return [this.place, ...parts.map(encodeURIComponent)].join(':');
  }

  parse(text: string): JsonConfig {
    return JsonConfig.parse(text);
  }

  protected recall(identity: string): string | undefined {
    return sessionStorage.getItem(identity) || undefined;
  }

  protected keep(identity: string, text: string): void {
    storeInSession(identity, text);
  }

  protected drop(identity: string): void {
    sessionStorage.removeItem(identity);
  }
}
