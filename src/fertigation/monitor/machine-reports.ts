/*
 * Follows a machine and its recycler with two independent pollings and offers the latest of each
 * as signals. start() and stop() switch both together, and forget() also drops what was held, so
 * that nothing of it shows for the next machine. The recycler is asked less often as long as none
 * has answered.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { timeText } from '@core/dates';
import { DevicePage } from '@core/device-page';
import { CutReply } from '@core/failure';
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

  /** The last one, with its time as `HH:mm` */
  private readonly report = signal<{ report: MachineReport; time: string } | undefined>(undefined);
  /**
   * The polling is declared further down, which works because a computed runs only when it is
   * first read. Without a report there is nothing that could be old.
   */
  readonly isOld = computed(() => !!this.report() && this.machinePolling.isOld());
  readonly machine = computed(() => {
    const { report, time = '' } = this.report() ?? {};
    // An old report is not shown as it stands but passed through asSilent() with the time it came,
    // so the diagram can tell since when the machine is silent.
    return report && this.isOld() ? asSilent(report, time) : report;
  });
  /** Undefined for a machine without one. */
  readonly recycler = signal<RecyclerStatus | undefined>(undefined);
  readonly isRecyclerOld = computed(() => this.recyclerPolling.isOld());

  private readonly machinePolling = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.machineCommand.status(asker(this.page.device())),
    take: (fields) => {
      const report = readMachineReport(fields);
      // Thrown before the signal is set, so an unreadable reply leaves the last report and its
      // time in place.
      if (!report) throw new CutReply();
      this.report.set({ report, time: timeText(new Date()) });
    },
  });
  /**
   * The type is written out because fail refers to the field itself, which TypeScript could not
   * infer.
   */
  private readonly recyclerPolling: Polling<RecyclerStatus> = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.recyclerStatus.send(asker(this.page.device())),
    take: (status) => this.recycler.set(status),
    fail: () => {
      // Only while no status is held: the next try then waits 60 seconds instead of 5. A recycler
      // that has answered once keeps the short interval.
      if (!this.recycler()) this.recyclerPolling.start(WITHOUT_RECYCLER_MS);
    },
  });

  start(): void {
    this.machinePolling.start();
    this.recyclerPolling.start();
  }

  stop(): void {
    this.machinePolling.stop();
    this.recyclerPolling.stop();
  }

  forget(): void {
    this.machinePolling.forget();
    this.recyclerPolling.forget();
    this.report.set(undefined);
    this.recycler.set(undefined);
  }

  refresh(): void {
    this.machinePolling.refresh();
    this.recyclerPolling.refresh();
  }

  /** After a command: its effect shall show at once. */
  refreshRecycler(): void {
    this.recyclerPolling.start();
  }
}
