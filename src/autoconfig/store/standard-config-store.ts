import { Injectable } from '@angular/core';
import { breaksCaretText } from '@core/codec/caret-text';
import { Device, deviceKey } from '@core/device';
import { ConfigStore, storeInSession } from './config-store';
import { valueText } from './config-values';
import { FlatConfig } from './flat-config';

/**
 * The standard edition's configuration: key=value text. Other programs know one place for it, so the text
 * there begins with a comment that names its device; another device never takes it for its own. What was
 * edited for the others waits beside it.
 */
@Injectable({ providedIn: 'root' })
export class StandardConfigStore extends ConfigStore {
  readonly edition = 'standard';
  protected readonly place = 'dev_config';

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
    const stored = sessionStorage.getItem(this.place);
    const owner = ownerOf(stored);
    if (stored !== null && owner === undefined) return stored;
    const text =
      owner === identity ? withoutMark(stored!) : sessionStorage.getItem(this.beside(identity));
    return text ?? undefined;
  }

  protected keep(identity: string, text: string): void {
    const stored = sessionStorage.getItem(this.place);
    const owner = ownerOf(stored);
    if (owner !== undefined && owner !== identity) {
      storeInSession(this.beside(owner), withoutMark(stored!));
    }
    storeInSession(this.place, `${MARK}${identity}^${text}`);
    sessionStorage.removeItem(this.beside(identity));
  }

  protected drop(identity: string): void {
    const stored = sessionStorage.getItem(this.place);
    const isThere = stored !== null && (ownerOf(stored) ?? identity) === identity;
    sessionStorage.removeItem(isThere ? this.place : this.beside(identity));
  }

  private beside(identity: string): string {
    return `${this.place}:${identity}`;
  }
}

const MARK = '#device ';

const ownerOf = (stored: string | null) =>
  stored?.startsWith(MARK) ? stored.slice(MARK.length, stored.indexOf('^')) : undefined;
const withoutMark = (stored: string) => stored.slice(stored.indexOf('^') + 1);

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
