import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { CURTAINS } from '@core/outputs/outputs';
import { Reading } from '@core/reading';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { changeFailureText, isAnswerLost } from '@core/failure';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ZoneNoticeComponent } from '../zone-notice.component';
import { MotorState, NetLimitService } from './net-limit.service';
import { RunTimes, completeTimes, secondsText } from './run-times';
import { setNet } from './set-net.texts';

/** Shows one curtain motor and tells the controller its run times and its ends. */
@Component({
  selector: 'app-set-net',
  imports: [
    IonContent,
    PageHeaderComponent,
    CommandButtonComponent,
    InputFieldComponent,
    ZoneNoticeComponent,
  ],
  providers: [DEVICE_PAGE, NetLimitService],
  templateUrl: './set-net.page.html',
  styleUrls: ['../../core/ui/cards.scss', './set-net.page.scss'],
})
export class SetNetPage {
  protected readonly nav = inject(NavController);
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly limits = inject(NetLimitService);

  protected readonly uis = textsOf(setNet);
  protected readonly ends = ['start', 'end'] as const;

  private readonly motor = computed(() => this.page.query().get('type') ?? '');
  /** What the controller calls it now; nobody can tell which motor one without a name is. */
  private readonly toldName = computed(() => {
    const curtain = CURTAINS.find(({ motor }) => motor === this.motor());
    return (curtain && this.page.toldNames().devices[curtain.nameIndex]?.trim()) ?? '';
  });
  protected readonly name = computed(
    () => this.toldName() || (this.page.query().get('name') ?? ''),
  );
  protected readonly isLocked = computed(() => this.toldName() === '');
  private readonly object = computed(() => `motor ${this.motor()}`);
  protected readonly order = computed(() => this.page.orderOf(this.object()));
  protected readonly reading = new Reading();
  private readonly state = linkedSignal<string, Partial<MotorState>>({
    source: this.motor,
    computation: () => ({}),
  });
  protected readonly entries = signal<RunTimes>({ forward: '', back: '' });
  /** Other times are another command. */
  protected readonly settingTimes = computed(() => {
    const { forward, back } = completeTimes(this.entries());
    return `times ${forward} ${back}`;
  });

  protected readonly lines = computed(() => {
    const { netStatus, netTtlStep, netMaxStep, maxtime, netPercent } = this.state();
    const seconds = '\u00a0s';
    return [
      { label: this.uis.status, value: this.statusText(netStatus), unit: '' },
      { label: this.uis.timeAll, value: netTtlStep, unit: seconds },
      { label: this.uis.forwardTime, value: netMaxStep, unit: seconds },
      { label: this.uis.backoffTime, value: maxtime, unit: seconds },
      { label: this.uis.percent, value: netPercent, unit: '' },
    ];
  });

  constructor() {
    this.page.whenOpened(() => {
      void this.page.loadNames();
      void this.read();
    });
    this.page.whenChanged(() => void this.read());
  }

  protected async read(): Promise<void> {
    await this.reading.read(
      () => this.limits.query(this.page.device(), 'read', this.motor()),
      (state) => this.take(state),
    );
  }

  protected async setting(): Promise<void> {
    if (this.refusesVisitor()) return;
    this.entries.update(completeTimes);
    const { forward, back } = this.entries();
    if (!forward) return void this.message.toast(this.uis.notNull);
    const times = [secondsText(forward), secondsText(back)] as const;
    if (!times[0] || !times[1]) return void this.message.toast(this.uis.noNumber);
    const [toEnd, toStart] = [times[0], times[1]];
    const motor = this.motor();
    await this.run(this.settingTimes(), async (zone) => {
      const reply = await this.limits.update(zone, motor, toEnd, toStart);
      return { reply, told: { netMaxStep: reply.netMaxStep, maxtime: reply.maxtime } };
    });
  }

  /** Where the curtain stands now is one end of its way. */
  protected async mark(end: 'start' | 'end'): Promise<void> {
    if (this.refusesVisitor()) return;
    const option = end === 'start' ? 'markStart' : 'markEnd';
    const motor = this.motor();
    await this.run(end, async (zone) => ({
      reply: await this.limits.query(zone, option, motor),
      told: { netPercent: end === 'start' ? '0' : '100' },
    }));
  }

  protected type(entry: keyof RunTimes, text: string): void {
    this.entries.update((entries) => ({ ...entries, [entry]: text }));
  }

  /** A controller that answers has done it only if the motor is well. */
  private async run(
    name: string,
    command: (zone: Device) => Promise<{ reply: MotorState; told: Partial<MotorState> }>,
  ): Promise<void> {
    const isCurrent = this.page.moment();
    const send = async (zone: Device) => {
      const { reply, told } = await command(zone);
      const { netStatus } = reply;
      if (isCurrent()) this.take({ netStatus });
      if (this.statusText(netStatus) === this.uis.fault) throw this.uis.fault;
      return told;
    };
    const accepted = await this.page.command(this.object(), { name, send }, (_, failure) => {
      void this.message.toast(changeFailureText(failure, this.uis.fail));
      if (isAnswerLost(failure)) void this.read();
    });
    if (!accepted) return;
    this.take(accepted.value);
    // What was asked before may be answered after it.
    if (this.reading.state() !== 'done') void this.read();
    void this.message.toast(this.uis.success);
  }

  /** What an answer leaves out stays as it was. */
  private take(changes: Partial<MotorState>): void {
    const told = Object.entries(changes).filter(([, value]) => value !== '');
    this.state.update((state) => ({ ...state, ...Object.fromEntries(told) }));
  }

  private statusText(status: string | undefined): string | undefined {
    if (status === undefined) return undefined;
    return { '0': this.uis.normal, '1': this.uis.info2 }[status] ?? this.uis.fault;
  }

  private refusesVisitor(): boolean {
    return this.page.refusesVisitor(this.uis.coustom);
  }
}
