import { Injectable, computed, inject, signal } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Polling } from '@core/polling';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { irrigationGroups } from './fertilizer.texts';
import { GardenStatus, GardenStatusQueryService, IrrigationGroup } from './irrigation-groups';

const EVERY_MS = 150_000;

/** The irrigation groups of a machine, and which of them the user has opened. */
@Injectable()
export class Garden {
  private readonly page = inject(DevicePage);
  private readonly query = inject(GardenStatusQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(irrigationGroups);

  private readonly status = this.page.perDevice<GardenStatus | undefined>(() => undefined);
  readonly groups = computed(() => this.status()?.groups ?? []);
  /** Whether the machine waters by itself; empty while that is not known. */
  readonly mode = signal('');
  private readonly openId = this.page.perDevice<string | undefined>(() => undefined);
  /** The opened group with its place in the list, from 1. */
  readonly opened = computed(() => {
    const index = this.groups().findIndex(({ id }) => id === this.openId());
    const group = this.groups()[index];
    return group && { ...group, index: index + 1 };
  });

  private readonly polling = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.query.send(asker(this.page.device())),
    take: (status) => {
      this.status.set(status);
      this.mode.set(status.isManual ? this.uis.manual : this.uis.auto);
    },
    fail: () => {
      this.mode.set('');
      void this.message.toast(this.uis.groupsFailed);
    },
  });

  start(): void {
    this.mode.set(this.uis.loading);
    this.polling.start();
  }

  stop(): void {
    this.polling.stop();
    this.mode.set('');
  }

  refresh(): void {
    this.polling.refresh();
  }

  open(group: IrrigationGroup): void {
    this.openId.set(group.id);
  }

  close(): void {
    this.openId.set(undefined);
  }
}
