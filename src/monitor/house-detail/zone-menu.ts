import { Injectable, inject, signal } from '@angular/core';
import { parseCaretText } from '@core/codec/caret-text';
import { Device } from '@core/device';
import { parseNumber } from '@core/numbers';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';

/** A row that the controller adds to the menu. */
export interface MenuEntry {
  name: string;
  /** A command, a further screen or a form of the device. */
  file: string;
}

/** Undefined for a text that is no menu. */
export function readMenu(text: string): MenuEntry[] | undefined {
  const file = parseCaretText(text);
  const size = parseNumber(file.get('size'));
  if (size === undefined || size < 0) return undefined;
  const rows = Array.from({ length: Math.min(size, 1000) }, (_, i) => ({
    name: file.get(`menu.${i + 1}.name`) ?? '',
    file: file.get(`menu.${i + 1}.file`) ?? '',
  }));
  return rows.filter((row) => row.name !== '');
}

/** A controller is asked for its menu once; from then on the copy serves. */
@Injectable()
export class ZoneMenu {
  private readonly files = inject(ConfigFileQueryService);
  private readonly latest = new Latest();
  readonly entries = signal<readonly MenuEntry[]>([]);

  async load(device: Device): Promise<void> {
    const { series, serial } = device;
    const isCurrent = this.latest.next();
    const key = `HOUSE_DETAIL_MENU_${series}_${serial}`;
    const kept = readMenu(localStorage.getItem(key) ?? '');
    this.entries.set(kept ?? []);
    if (kept) return;
    try {
      const text = await this.files.query(device, 'config/menu.properties');
      const entries = readMenu(text);
      if (!entries) return;
      if (series && serial) localStorage.setItem(key, text);
      if (isCurrent()) this.entries.set(entries);
    } catch (error) {
      console.error('查询详情菜单失败:', error);
    }
  }
}
