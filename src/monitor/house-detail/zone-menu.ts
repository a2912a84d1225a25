import { Injectable, inject, signal } from '@angular/core';
import { MenuEntry, menuEntries } from '@core/canvas/device-menu';
import { parseCaretText } from '@core/codec/caret-text';
import { hasEndMark } from '@core/codec/packed-message';
import { Device } from '@core/device';
import { Latest } from '@core/polling';
import { ConfigFileQueryService } from '@core/services/config-files';

/** Returns undefined when the text is no menu. */
export function readMenu(text: string): MenuEntry[] | undefined {
  return menuEntries(parseCaretText(text));
}

/** The rows that a controller adds to the menu. It is asked for them once; after that the stored copy is used. */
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
      // An incomplete menu is not stored: it would lack its last rows for good.
      if (series && serial && hasEndMark(text)) localStorage.setItem(key, text);
      if (isCurrent()) this.entries.set(entries);
    } catch (error) {
      console.error('查询详情菜单失败:', error);
    }
  }
}
