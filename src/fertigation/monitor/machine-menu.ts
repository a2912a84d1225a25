/*
 * Loads the menu rows that a machine describes in a properties file and keeps them per device.
 * load() repeats itself after a failure until the retries are used up, then sets failed and tells
 * the user; refresh() fills them up again first.
 */
import { Injectable, inject, signal } from '@angular/core';
import { MenuEntry, menuEntries } from '@core/canvas/device-menu';
import { Refusal } from '@core/failure';
import { DevicePage } from '@core/device-page';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageFilesService } from '../page-files';

const MENU_FILE = 'config/menu.properties';
const RETRIES = 3;

/** The rows that a machine adds to the menu. */
@Injectable()
export class MachineMenu {
  private readonly page = inject(DevicePage);
  private readonly files = inject(PageFilesService);
  private readonly message = inject(AlertToastPresenter);

  readonly entries = this.page.perDevice<readonly MenuEntry[]>(() => []);
  /** The machine could not be asked, however often. */
  readonly failed = signal(false);
  private retries = RETRIES;

  /** By the user's wish with all its tries again. */
  refresh(): void {
    this.retries = RETRIES;
    void this.load();
  }

  async load(): Promise<void> {
    let failure: unknown;
    const loaded = await this.page.send(
      (machine) => this.files.properties(machine, 'menu', MENU_FILE, 'size'),
      (_, reason) => (failure = reason),
    );
    // A refusal is an answer too: it means no rows, so it is neither retried nor shown as a
    // failure.
    if (loaded || failure instanceof Refusal) {
      this.failed.set(false);
      this.entries.set((loaded && menuEntries(loaded.value)) ?? []);
    } else if (failure !== undefined && this.retries > 0) {
      // With RETRIES at 3, one refresh() makes at most four requests. A success does not refill
      // the count.
      this.retries--;
      await this.load();
    } else if (failure !== undefined) {
      this.failed.set(true);
      void this.message.toast(failure);
    }
  }
}
