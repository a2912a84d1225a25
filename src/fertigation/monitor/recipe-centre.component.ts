import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { commandOrderOf } from '@core/command-order';
import { Refusal } from '@core/codec/packed-message';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { Latest } from '@core/polling';
import { MACHINE_COMMAND } from '@core/services/machine-files';
import { HouseSession } from '@core/session/house-session';
import { CommandDirective } from '@core/ui/command.directive';
import { AlertToastPresenter, changeFailureText } from '@core/ui/alert-toast-presenter';
import { isStrayTap } from '@core/ui/stray-tap';
import {
  RecyclerCommand,
  RecyclerCommandService,
  RecyclerSkipService,
} from '../recycler/recycler-command';
import { RecyclerStatus, metres } from '../recycler/recycler-status';
import { MachineReports } from './machine-reports';
import { center, recyclerStates } from './recipe-centre.texts';

const WAITING = '0';
const TESTING = '10';
const STOPPED = '11';

/** The machine's recycler: what it mixes from pure and returned water, for which tanks, and its commands. */
@Component({
  selector: 'app-recipe-centre',
  imports: [CommandDirective, IonButton],
  providers: [RecyclerCommandService, RecyclerSkipService],
  templateUrl: './recipe-centre.component.html',
  styleUrls: ['../../core/ui/cards.scss', './recipe-centre.component.scss'],
})
export class RecipeCentreComponent {
  private readonly page = inject(DevicePage);
  private readonly reports = inject(MachineReports);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly recyclerCommand = inject(RecyclerCommandService);
  private readonly skip = inject(RecyclerSkipService);

  protected readonly uis = textsOf(center);
  private readonly states: Readonly<Record<string, string>> = textsOf(recyclerStates);

  protected readonly status = this.reports.recycler;
  protected readonly state = computed(() => this.stateText(this.status()?.state));
  protected readonly target = computed(() => {
    const { waterPercent = '', ec = '', ph = '' } = this.status()?.target ?? {};
    return `${this.uis.info1}${waterPercent}%,EC=${ec},pH=${ph},`;
  });
  protected readonly shares = computed(
    () => `A:B:C:D:E:F=${this.status()?.target.shares.join(':') ?? ''}`,
  );
  protected readonly water = computed(() => {
    const { height = '', temperature = '' } = this.status()?.waterTank ?? {};
    const degrees = fromScaled(temperature, 10);
    return { level: metres(height), temperature: degrees && Number(degrees).toFixed(2) };
  });
  /** A second tap would skip the next recipe as well. Stopping waits for nothing. */
  protected readonly isCommanding = signal(false);
  private readonly starts = new Latest();

  protected stateText(state = ''): string {
    return this.states[state] ?? '';
  }

  protected onStart(): void {
    if (!this.mayCommand() || !this.stands(this.uis.info3)) return;
    const [isNewest, isVisit] = [this.starts.next(), this.page.moment()];
    void this.order({ command: MACHINE_COMMAND.start }, () => isNewest() && isVisit());
  }

  protected onStop(): void {
    if (this.refusesVisitor()) return;
    this.starts.cancel();
    void this.order({ command: MACHINE_COMMAND.stop });
  }

  protected onNotAssign(event: MouseEvent, { workingGroup, skipsToday }: RecyclerStatus): void {
    if (isStrayTap(event, skipsToday) || !this.mayCommand()) return;
    void this.order({
      command: MACHINE_COMMAND.disable,
      tank: workingGroup,
      isOffToday: !skipsToday,
    });
  }

  protected onJump(): void {
    const { uis } = this;
    if (!this.mayCommand() || !this.stands(uis.info6)) return;
    void this.tell(
      (machine) => this.skip.send(machine),
      uis.info8,
      (code) => `${uis.info7}[${code}]`,
    );
  }

  protected onDebug(): void {
    if (this.stands(this.uis.info6, TESTING)) this.page.forward('/fertilizer/recycler-debug');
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

  private order(order: RecyclerCommand, isWanted = () => true): Promise<void> {
    const { ma_success, info5 } = this.uis;
    const command = (machine: Device): Promise<unknown> => {
      const send = () => this.recyclerCommand.send(machine, order);
      // A start that is late on its way shall not undo a stop.
      if (order.command === MACHINE_COMMAND.start) {
        return commandOrderOf(machine, 'recycler').start('start', send);
      }
      return order.command === MACHINE_COMMAND.stop
        ? commandOrderOf(machine, 'recycler').stop(send)
        : send();
    };
    return this.tell(command, ma_success, () => info5, isWanted);
  }

  private async tell(
    command: (machine: Device) => Promise<unknown>,
    done: string,
    refused: (code: string) => string,
    isWanted = () => true,
  ): Promise<void> {
    const { fail, info4 } = this.uis;
    this.isCommanding.set(true);
    const isCurrent = this.page.moment();
    const sent = await this.page.send(command, (_, failure) => {
      const text = failure instanceof Refusal ? refused(failure.code) : changeFailureText(failure);
      void this.message.mention(fail, text);
    });
    this.isCommanding.set(false);
    // Following would go on for ever once the page is closed.
    if (!isCurrent()) return;
    if (sent && isWanted()) void this.message.mention(done, info4);
    this.reports.refreshRecycler();
  }

  private mayCommand(): boolean {
    return !this.isCommanding() && !this.refusesVisitor();
  }

  private refusesVisitor(): boolean {
    const isVisitor = this.session.isVisitor(this.page.device());
    if (isVisitor) void this.message.mention(this.uis.fail, this.uis.info2);
    return isVisitor;
  }

  /** False, with the reason shown, while the recycler is at work. */
  private stands(reason: string, ...more: string[]): boolean {
    const stands = [WAITING, STOPPED, ...more].includes(this.status()?.state ?? '');
    if (!stands) void this.message.mention(this.uis.fail, reason);
    return stands;
  }
}
