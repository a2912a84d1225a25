import { Injectable, computed, inject, signal } from '@angular/core';
import { MemoryValues } from '@core/canvas/screen-file';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Polling } from '@core/polling';
import { MemoryQueryService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { fertilizer } from './fertilizer.texts';

const EVERY_MS = 15_000;

/** The values that a machine's screens show, asked for again and again while they are on screen. */
@Injectable()
export class MachineLive {
  private readonly page = inject(DevicePage);
  private readonly memory = inject(MemoryQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(fertilizer);

  /** Undefined until the machine was asked for the first time. */
  readonly values = signal<MemoryValues | undefined>(undefined);
  readonly isOld = computed(() => !!this.values()?.size && this.polling.isOld());
  private names: readonly string[] = [];
  private readonly polling = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.memory.query(asker(this.page.device()), this.names),
    take: (values) => this.values.set(values),
    fail: (failure, isNews) => {
      if (isNews) void this.message.toast(this.uis.communicationError + failureText(failure));
      // Screens without values still lead to other pages.
      this.values.update((held) => held ?? new Map());
    },
  });

  forget(): void {
    this.polling.forget();
    this.values.set(undefined);
  }

  start(names: readonly string[]): void {
    this.names = names;
    if (names.length > 0) this.polling.start();
    else this.values.set(new Map());
  }

  stop(): void {
    this.polling.stop();
  }

  refresh(): void {
    if (this.names.length > 0) this.polling.refresh();
  }

  /** A command needs a moment before the machine reports what it did. */
  refreshIn(ms: number): void {
    if (this.names.length > 0) this.polling.start(ms);
  }
}
