import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { textsOf } from '@core/i18n/language';
import { DeviceQuery, readDeviceQuery, turnTo } from '@core/session/device-query';
import { HouseSession } from '@core/session/house-session';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { Reading } from '../reading';
import { CommandButtonComponent } from '../widgets/command-button.component';
import { ReadingNoticeComponent } from '../widgets/reading-notice.component';
import { MotorState, NetLimitService } from './net-limit.service';
import { RunTimes, completeTimes, secondsText } from './run-times';
import { setNet } from './set-net.texts';

type Command = 'setting' | 'start' | 'end';

/** Shows one curtain motor and tells the controller its run times and its ends. */
@Component({
  selector: 'app-set-net',
  imports: [
    IonContent,
    PageHeaderComponent,
    CommandButtonComponent,
    InputFieldComponent,
    ReadingNoticeComponent,
  ],
  providers: [TransportService, NetLimitService],
  templateUrl: './set-net.page.html',
  styleUrls: ['../../core/ui/cards.scss', './set-net.page.scss'],
})
export class SetNetPage {
  protected readonly nav = inject(NavController);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly limits = inject(NetLimitService);

  protected readonly uis = textsOf(setNet);
  protected readonly ends = ['start', 'end'] as const;

  /** Its name is the motor's, its type the motor's number. */
  protected readonly motor = signal(readDeviceQuery(inject(ActivatedRoute).snapshot.queryParamMap));
  protected readonly reading = new Reading();
  private readonly state = signal<Partial<MotorState>>({});
  protected readonly entries = signal<RunTimes>({ forward: '', back: '' });
  protected readonly underWay = signal<Command | undefined>(undefined);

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
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.motor.set(readDeviceQuery(query));
        this.underWay.set(undefined);
        this.state.set({});
        void this.read();
      });
  }

  protected async read(): Promise<void> {
    const motor = this.motor();
    const { address, series, usercode, serial } = motor;
    turnTo({ ...motor, type: '' });
    this.session.setDevseSsion({
      ...this.session.getDevseSsion(),
      address,
      series,
      usercode,
      serial,
    });
    await this.reading.read(
      () => this.limits.query(motor, 'read', motor.type),
      (state) => this.state.set(state),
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
    await this.send('setting', async (motor) => {
      const reply = await this.limits.update(motor, motor.type, toEnd, toStart);
      return { netMaxStep: reply.netMaxStep, maxtime: reply.maxtime };
    });
  }

  /** Where the curtain stands now is one end of its way. */
  protected async mark(end: 'start' | 'end'): Promise<void> {
    if (this.refusesVisitor()) return;
    await this.send(end, async (motor) => {
      await this.limits.query(motor, end === 'start' ? 'markStart' : 'markEnd', motor.type);
      return { netPercent: end === 'start' ? '0' : '100' };
    });
  }

  protected type(entry: keyof RunTimes, text: string): void {
    this.entries.update((entries) => ({ ...entries, [entry]: text }));
  }

  private async send(
    what: Command,
    command: (motor: DeviceQuery) => Promise<Partial<MotorState>>,
  ): Promise<void> {
    if (this.underWay()) return;
    this.underWay.set(what);
    const motor = this.motor();
    const isCurrent = () => motor === this.motor();
    try {
      const changes = await command(motor);
      if (!isCurrent()) return;
      this.state.update((state) => ({ ...state, ...changes }));
      void this.message.toast(this.uis.success);
    } catch (failure) {
      if (isCurrent()) void this.message.toast(this.uis.fail + failureText(failure));
    } finally {
      if (isCurrent()) this.underWay.set(undefined);
    }
  }

  private statusText(status: string | undefined): string | undefined {
    if (status === undefined) return undefined;
    return { '0': this.uis.normal, '1': this.uis.info2 }[status] ?? this.uis.fault;
  }

  private refusesVisitor(): boolean {
    const isVisitor = this.session.isVisitor(this.motor().series);
    if (isVisitor) void this.message.toast(this.uis.coustom);
    return isVisitor;
  }
}
