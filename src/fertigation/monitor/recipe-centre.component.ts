/*
 * Shows what the recycler does and aims at, computed from the status in MachineReports, and turns
 * the buttons into orders. Every order goes through `command`, which turns visitors away, tells
 * the outcome in a toast and has the status read anew. Start and skip take the way through
 * `begin`, which first asks whether the recycler is at rest; stop and the switch for today do
 * without that question. DevicePage keeps the orders under two keys. The other buttons open
 * further pages.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Refusal, changeFailureText } from '@core/failure';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { MACHINE_COMMAND } from '@core/services/machine-files';
import { CommandDirective } from '@core/ui/command.directive';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import {
  RecyclerCommandService,
  RecyclerSkipService,
  isAtRest,
} from '../recycler/recycler-command';
import { RecyclerStatus, RecyclerStatusQueryService, metres } from '../recycler/recycler-status';
import { MachineReports } from './machine-reports';
import { center, recyclerStates } from './recipe-centre.texts';

/**
 * A state comes as text, so this is compared as text. It must match the entry 10 of
 * `recyclerStates`.
 */
const TESTING = '10';

/**
 * Start, skip and stop share this key; the switch for today has the other one.
 */
const RECYCLER = 'recycler';
const TODAY = 'recycler today';

/** The machine's recycler: what it mixes from pure and returned water, for which tanks, and its commands. */
@Component({
  selector: 'app-recipe-centre',
  imports: [CommandDirective, IonButton, LiveValuesComponent],
  providers: [RecyclerCommandService, RecyclerSkipService],
  templateUrl: './recipe-centre.component.html',
  styleUrls: ['../../core/ui/cards.scss', './recipe-centre.component.scss'],
})
export class RecipeCentreComponent {
  private readonly page = inject(DevicePage);
  private readonly reports = inject(MachineReports);
  private readonly message = inject(AlertToastPresenter);
  private readonly recyclerCommand = inject(RecyclerCommandService);
  private readonly skip = inject(RecyclerSkipService);
  private readonly statusQuery = inject(RecyclerStatusQueryService);

  protected readonly uis = textsOf(center);
  /**
   * Widened to any string as key, because the state comes from the machine and may be one without
   * a text.
   */
  private readonly states: Readonly<Record<string, string>> = textsOf(recyclerStates);

  protected readonly status = this.reports.recycler;
  protected readonly isOld = this.reports.isRecyclerOld;
  protected readonly state = computed(() => this.stateText(this.status()?.state));
  protected readonly target = computed(() => {
    const { waterPercent = '', ec = '', ph = '' } = this.status()?.target ?? {};
    return `${this.uis.info1}${waterPercent}%,EC=${ec},pH=${ph},`;
  });
  /**
   * Without a status only "A:B:C:D:E:F=" remains. Shares of 2, 1, 1, 0, 0 and 0 give
   * "A:B:C:D:E:F=2:1:1:0:0:0".
   */
  protected readonly shares = computed(
    () => `A:B:C:D:E:F=${this.status()?.target.shares.join(':') ?? ''}`,
  );
  protected readonly water = computed(() => {
    const { height = '', temperature = '' } = this.status()?.waterTank ?? {};
    const degrees = fromScaled(temperature, 10);
    // An empty temperature stays empty: Number('') is 0 and would show as "0.00".
    return { level: metres(height), temperature: degrees && Number(degrees).toFixed(2) };
  });
  protected readonly order = computed(() => this.page.orderOf(RECYCLER));
  /** Whether it mixes today has nothing to do with what it does now: no stop drops this. */
  protected readonly today = computed(() => this.page.orderOf(TODAY));

  /**
   * Empty for a missing state and for a number without a text, such as 15.
   */
  protected stateText(state = ''): string {
    return this.states[state] ?? '';
  }

  protected onStart(): void {
    void this.begin('mix', this.uis.info3, (machine) =>
      this.recyclerCommand.send(machine, { command: MACHINE_COMMAND.start }),
    );
  }

  protected onJump(): void {
    const { uis } = this;
    // A skip names the code of a refusal, "Response code [12]" for the code 12; the other commands
    // show the general text of `command`.
    const refused = (code: string) => `${uis.info7}[${code}]`;
    void this.begin('skip', uis.info6, (machine) => this.skip.send(machine), uis.info8, refused);
  }

  protected onStop(): void {
    const command = { command: MACHINE_COMMAND.stop };
    // Not by way of `begin`: that lets nothing through while the recycler works, which is just
    // when a stop is needed.
    void this.command((failed) =>
      this.page.stop(RECYCLER, (machine) => this.recyclerCommand.send(machine, command), failed),
    );
  }

  protected onNotAssign(): void {
    // Needs a status that has been read, as the `!` does not check for one. The order is the
    // opposite of what is shown: with `skipsToday` false it sends `isOffToday` true, for the tank
    // group at work.
    const { workingGroup, skipsToday } = this.status()!;
    const command = {
      command: MACHINE_COMMAND.disable,
      tank: workingGroup,
      isOffToday: !skipsToday,
    };
    const send = (machine: Device) => this.recyclerCommand.send(machine, command);
    void this.command((failed) => this.page.command(TODAY, { name: 'change', send }, failed));
  }

  /** An old state keeps nobody away: the page finds out by itself. */
  protected onDebug(): void {
    const state = this.status()?.state;
    if (this.isOld() || isAtRest(state) || state === TESTING) {
      this.page.forward('/fertilizer/recycler-debug');
    } else void this.message.mention(this.uis.fail, this.uis.info6);
  }

  protected onConfig(): void {
    this.page.forward('/fertilizer/recycle-config');
  }

  protected onHeat(): void {
    this.page.forward('/fertilizer/recycler-heating');
  }

  protected onLog(): void {
    this.page.forward('/fertilizer/recycle-jnl');
  }

  /** Only a recycler at rest begins something else. It is asked: what stands here may be old. */
  private begin(
    name: string,
    atWork: string,
    send: (machine: Device) => Promise<unknown>,
    done?: string,
    refused?: (code: string) => string,
  ): Promise<void> {
    const command = {
      name,
      lookUp: (machine: Device) => this.statusQuery.send(machine),
      send: (machine: Device, { state }: RecyclerStatus) => {
        // Thrown before `send` is called, so a recycler at work gets no command. The error is no
        // Refusal, so `command` words it by changeFailureText.
        if (!isAtRest(state)) throw new Error(atWork);
        return send(machine);
      },
    };
    return this.command((failed) => this.page.command(RECYCLER, command, failed), done, refused);
  }

  /**
   * `send` gets the callback that reports a failure and resolves to whether the order was
   * accepted. `begin` hands on `done` and `refused` even when they are undefined, as for a start;
   * the defaults then apply.
   */
  private async command(
    send: (failed: (why: string, failure: unknown) => void) => Promise<unknown>,
    done: string = this.uis.ma_success,
    refused: (code: string) => string = () => this.uis.info5,
  ): Promise<void> {
    const { fail, info2, info4 } = this.uis;
    if (this.page.refusesVisitor(fail, info2)) return;
    // Taken before the wait, so that afterwards it can tell whether the page is still the one that
    // gave the order.
    const isCurrent = this.page.moment();
    // In passing: a dialog that comes late would lie over the stop.
    const accepted = await send((_, failure) => {
      const text = failure instanceof Refusal ? refused(failure.code) : changeFailureText(failure);
      void this.message.toast(`${fail}\n${text}`);
    });
    // Following would go on for ever once the page is closed.
    if (!isCurrent()) return;
    if (accepted) void this.message.toast(`${done}\n${info4}`);
    // After a failure too: the command may have failed because the shown status was out of date.
    this.reports.refreshRecycler();
  }
}
