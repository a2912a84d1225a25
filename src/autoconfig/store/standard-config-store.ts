import { Injectable } from '@angular/core';
import { breaksCaretText } from '@core/codec/caret-text';
import { Device, deviceKey } from '@core/device';
import { ConfigStore, storeInSession } from './config-store';
import { valueText } from './config-values';
import { FlatConfig } from './flat-config';

/**
 * The standard edition's configuration: key=value text. There is one place for it, so the text
 * begins with a comment that names its device; another device never takes it for its own.
 */
@Injectable({ providedIn: 'root' })
export class StandardConfigStore extends ConfigStore {
  readonly edition = 'standard';

  identityOf(device: Device): string {
    return [deviceKey(device), device.serial].map(encodeURIComponent).join(':');
  }

  parse(text: string): FlatConfig {
    const entries = new Map<string, string>();
    let isBlank = true;
    for (const item of text.split('^')) {
      if (item.trim() === '' || item.startsWith('#')) continue;
      isBlank = false;
      // The value is everything behind the first "=": a name such as "1#空调" goes back as it came.
      const end = item.indexOf('=');
      if (end >= 0) entries.set(item.slice(0, end).trim(), item.slice(end + 1).trim());
    }
    if (entries.size === 0 && !isBlank) throw new Error('配置格式错误');
    return new CaretConfig(entries);
  }

  protected recall(identity: string): string | undefined {
    const stored = sessionStorage.getItem(KEY) ?? undefined;
    if (!stored?.startsWith(MARK)) return stored;
    const mark = markOf(identity);
    return stored.startsWith(mark) ? stored.slice(mark.length) : undefined;
  }

  protected keep(identity: string, text: string): void {
    storeInSession(KEY, markOf(identity) + text);
  }

  protected drop(): void {
    sessionStorage.removeItem(KEY);
  }
}

const KEY = 'dev_config';
const MARK = '#device ';
const markOf = (identity: string) => `${MARK}${identity}^`;

class CaretConfig extends FlatConfig {
  protected readonly mostItems = Infinity;

  override copy(): CaretConfig {
    return new CaretConfig(new Map(this.entries));
  }

  /** In the order of the keys' characters, as controllers get it. */
  override toText(): string {
    const keys = [...this.entries.keys()].sort();
    return keys.map((key) => `${key}=${this.entries.get(key)}^`).join('');
  }

  override set(key: string, value: string | number | boolean): void {
    const text = valueText(key, value).trim();
    // A value from the controller goes back as it came, whatever it holds.
    const isNew = text !== this.entries.get(key);
    if (isNew && (breaksCaretText(key) || breaksCaretText(text))) {
      throw new Error(`配置项“${key}”不能包含 ^ = # 或换行：${text}`);
    }
    super.set(key, text);
  }
}
