import { Injectable, computed, inject } from '@angular/core';
import { timeText } from '@core/dates';
import { DevicePage } from '@core/device-page';
import { Polling } from '@core/polling';
import { MachineCommandService } from '../manual/manual-messages';
import { RecyclerStatus, RecyclerStatusQueryService } from '../recycler/recycler-status';
import { MachineReport, asSilent, readMachineReport } from './machine-status';

const EVERY_MS = 5000;
/** Many machines have no recycler: those are not asked all the time. */
const WITHOUT_RECYCLER_MS = 60_000;

/** How a machine and its recycler stand, followed while their diagram is on screen. */
@Injectable()
export class MachineReports {
  private readonly page = inject(DevicePage);
  private readonly machineCommand = inject(MachineCommandService);
  private readonly recyclerStatus = inject(RecyclerStatusQueryService);

  private readonly report = this.page.perDevice<MachineReport | undefined>(() => undefined);
  /** When the machine answered last, or was first asked. */
  private answeredAt = new Date();
  /** `HH:mm` */
  private readonly silentSince = this.page.perDevice<string | undefined>(() => undefined);
  readonly machine = computed(() => {
    const [report, since] = [this.report(), this.silentSince()];
    return report && since !== undefined ? asSilent(report, since) : report;
  });
  /** Undefined for a machine without one. */
  readonly recycler = this.page.perDevice<RecyclerStatus | undefined>(() => undefined);

  private readonly machinePolling = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.machineCommand.status(asker(this.page.device())),
    take: (fields) => {
      this.answeredAt = new Date();
      this.silentSince.set(undefined);
      this.report.update((held) => readMachineReport(fields) ?? held);
    },
    fail: () => this.silentSince.update((since) => since ?? timeText(this.answeredAt)),
  });
  private readonly recyclerPolling: Polling<RecyclerStatus> = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.recyclerStatus.send(asker(this.page.device())),
    take: (status) => this.recycler.set(status),
    fail: () => {
      if (!this.recycler()) this.recyclerPolling.start(WITHOUT_RECYCLER_MS);
    },
  });

  start(): void {
    this.answeredAt = new Date();
    this.machinePolling.start();
    this.recyclerPolling.start();
  }

  stop(): void {
    this.machinePolling.stop();
    this.recyclerPolling.stop();
  }

  /** After a command: its effect shall show at once. */
  refreshRecycler(): void {
    this.recyclerPolling.start();
  }
}
