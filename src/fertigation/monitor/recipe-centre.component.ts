import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Accepted, commandOrderOf } from '@core/command-order';
import { Refusal, changeFailureText } from '@core/failure';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { MACHINE_COMMAND } from '@core/services/machine-files';
import { HouseSession } from '@core/session/house-session';
import { CommandDirective } from '@core/ui/command.directive';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { isStrayTap } from '@core/ui/stray-tap';
import {
  RecyclerCommandService,
  RecyclerSkipService,
  isAtRest,
} from '../recycler/recycler-command';
import { RecyclerStatus, metres } from '../recycler/recycler-status';
import { MachineReports } from './machine-reports';
import { center, recyclerStates } from './recipe-centre.texts';

const TESTING = '10';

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
  protected readonly order = computed(() => commandOrderOf(this.page.device(), 'recycler'));
  /** Whether it mixes today has nothing to do with what it does now: no stop drops this. */
  protected readonly today = computed(() => commandOrderOf(this.page.device(), 'recycler today'));

  protected stateText(state = ''): string {
    return this.states[state] ?? '';
  }

  protected onStart(): void {
    if (this.refusesVisitor() || !this.stands(this.uis.info3)) return;
    void this.command((machine) =>
      this.order().start('mix', () =>
        this.recyclerCommand.send(machine, { command: MACHINE_COMMAND.start }),
      ),
    );
  }

  protected onStop(): void {
    if (this.refusesVisitor()) return;
    void this.command((machine) =>
      this.order().stop(() =>
        this.recyclerCommand.send(machine, { command: MACHINE_COMMAND.stop }),
      ),
    );
  }

  protected onNotAssign(event: MouseEvent, { workingGroup, skipsToday }: RecyclerStatus): void {
    if (isStrayTap(event, skipsToday) || this.refusesVisitor()) return;
    const command = {
      command: MACHINE_COMMAND.disable,
      tank: workingGroup,
      isOffToday: !skipsToday,
    };
    void this.command((machine) =>
      this.today().start('change', () => this.recyclerCommand.send(machine, command)),
    );
  }

  protected onJump(): void {
    const { uis } = this;
    if (this.refusesVisitor() || !this.stands(uis.info6)) return;
    void this.command(
      (machine) => this.order().start('skip', () => this.skip.send(machine)),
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

  private async command(
    send: (machine: Device) => Promise<Accepted<unknown>>,
    done: string = this.uis.ma_success,
    refused: (code: string) => string = () => this.uis.info5,
  ): Promise<void> {
    const { fail, info4 } = this.uis;
    const isCurrent = this.page.moment();
    const sent = await this.page.send(send, (_, failure) => {
      const text = failure instanceof Refusal ? refused(failure.code) : changeFailureText(failure);
      void this.message.mention(fail, text);
    });
    // Following would go on for ever once the page is closed.
    if (!isCurrent()) return;
    if (sent?.value) void this.message.mention(done, info4);
    this.reports.refreshRecycler();
  }

  private refusesVisitor(): boolean {
    const isVisitor = this.session.isVisitor(this.page.device());
    if (isVisitor) void this.message.mention(this.uis.fail, this.uis.info2);
    return isVisitor;
  }

  /** False, with the reason shown, while the recycler is at work. */
  private stands(reason: string, except?: string): boolean {
    const state = this.status()?.state;
    const stands = isAtRest(state) || (!!state && state === except);
    if (!stands) void this.message.mention(this.uis.fail, reason);
    return stands;
  }
}
