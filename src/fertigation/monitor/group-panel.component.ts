/*
 * Shows how one irrigation group stands and lets the user skip its job or change its last watering
 * time. An effect on the group input starts read(), whose answer fills status, and the texts for
 * state, valves and values are computed from that. Both changes go through command(), which sends,
 * tells the outcome and then reads the status anew. A request can outlast the group on screen, so
 * read() and command() hold the id they began with and compare it with the current one before they
 * touch what is shown.
 */
import {
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  untracked,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Refusal, changeFailureText } from '@core/failure';
import { Accepted, CommandOrder, commandOrderOf } from '@core/command-order';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { HouseSession } from '@core/session/house-session';
import { CommandDirective } from '@core/ui/command.directive';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { valveName } from '../valve-names';
import { groupStates, irrigationGroups } from './fertilizer.texts';
import {
  GroupStatus,
  GroupStatusQueryService,
  IrrigationGroup,
  IrrigationJobCancelService,
  LastIrrigationTimeUpdateService,
} from './irrigation-groups';
import { LastTime, lastTimeText, readLastTime } from './last-time';

/**
 * Compared strictly with the state as the reply carries it, which is text, so these must stay
 * strings.
 */
const QUEUED = '1';
const RUNNING = '2';

/** One irrigation group: how it stands, its valves, and what can be done with its next watering. */
@Component({
  selector: 'app-group-panel',
  imports: [CommandDirective, IonButton, TimeFieldComponent],
  providers: [GroupStatusQueryService, IrrigationJobCancelService, LastIrrigationTimeUpdateService],
  templateUrl: './group-panel.component.html',
  styleUrls: ['../../core/ui/cards.scss', './group-panel.component.scss'],
})
export class GroupPanelComponent {
  private readonly page = inject(DevicePage);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly statusQuery = inject(GroupStatusQueryService);
  private readonly cancel = inject(IrrigationJobCancelService);
  private readonly timeUpdate = inject(LastIrrigationTimeUpdateService);

  readonly group = input.required<IrrigationGroup>();
  readonly closed = output();
  readonly configured = output();

  protected readonly uis = textsOf(irrigationGroups);
  private readonly states: Readonly<Record<string, string>> = textsOf(groupStates);

  /**
   * A computed of its own, so that a list read anew with the same id resets neither status nor
   * lastTime: the old values stay until the new answer comes.
   */
  private readonly id = computed(() => this.group().id);
  /** Nothing of the group shown before: undefined until this one has answered. */
  protected readonly status = linkedSignal<string, GroupStatus | undefined>({
    source: this.id,
    computation: () => undefined,
  });
  /** While the user changes it. */
  protected readonly lastTime = linkedSignal<string, LastTime | undefined>({
    source: this.id,
    computation: () => undefined,
  });

  /**
   * Empty before the first answer and for a state that has no text.
   */
  protected readonly state = computed(() => this.states[this.status()?.state ?? ''] ?? '');
  protected readonly valves = computed(() => {
    const names = this.session.getValvesName(this.page.device());
    const valves = this.status()?.valves ?? [];
    // The key joins board and index, as in "1_3", and the session's names are looked up by the
    // same key.
    return valves.map((valve) => ({ ...valve, name: valveName(valve.key, names[valve.key]) }));
  });
  protected readonly values = computed(() => {
    const { uis } = this;
    const status = this.status();
    // Undefined until a status is there, which value() turns into an empty text. With a status, a
    // missing number counts as 0, and "3550" stands for 35.5 %.
    const hundredths = (text = '') => status && fromScaled(text || '0', 100);
    const value = (label: string, text = '', unit = '') => ({ label, text, unit });
    return [
      value(uis.radi_intensity, hundredths(status?.radi_intensity), 'w/m^2'),
      value(uis.radiation, status?.radiation, 'J/cm^2'),
      value(uis.last_end_radiation, status?.last_end_radiation, 'J/cm^2'),
      value(uis.soil_humi, hundredths(status?.soil_humi), '%'),
      value(uis.last_soil_humi, hundredths(status?.last_soil_humi), '%'),
      value(uis.cur_irri_time, status?.cur_irri_time),
      value(uis.last_irri_time, status?.last_irri_time),
      value(uis.last_irri_end_time, status?.last_irri_end_time),
    ];
  });

  /**
   * The group's id is part of the name, so commands for two groups of a device are not put under
   * the same one.
   */
  protected readonly order = computed(() =>
    commandOrderOf(this.page.device(), `group ${this.id()}`),
  );

  constructor() {
    // Another group, or the same with the list read anew
    effect(() => {
      // Read only to be tracked: a new group object starts a reading even when its id is the same.
      // What read() itself looks at is untracked, or a change of those signals would start further
      // readings.
      this.group();
      untracked(() => void this.read());
    });
  }

  /** Nothing comes of it once the user has turned to another group. */
  private async read(): Promise<void> {
    const id = this.id();
    // Machines number their groups from 1.
    if (Number(id) < 1) return;
    const read = await this.page.send(
      (machine) => this.statusQuery.send(machine, id),
      () => {
        if (id === this.id()) void this.message.toast(this.uis.statusFailed);
      },
    );
    // An answer for group 1 that comes after the user has turned to group 2 is dropped here, as it
    // would otherwise appear under the name of group 2.
    if (read && id === this.id()) this.status.set(read.value);
  }

  /**
   * Checks for a job twice: first on the status shown, which also refuses while none has been
   * read, then inside the order on a newer status just before the cancel message goes out.
   */
  protected async onSkipThisTime(): Promise<void> {
    const { uis } = this;
    if (this.page.refusesVisitor(uis.visitor)) return;
    if (!hasJob(this.status())) {
      void this.message.mention(uis.failed, uis.nothingToSkip);
      return;
    }
    await this.command(uis.skipped, (machine, order, id) =>
      order.start(
        'skip',
        async (now: GroupStatus) => {
          // That job has ended meanwhile: the next one would be skipped.
          if (!hasJob(now)) throw new Refusal('', uis.nothingToSkip);
          await this.cancel.send(machine, id);
        },
        () => this.statusQuery.send(machine, id),
      ),
    );
  }

  protected changeLastTime(): void {
    // Starts from the end of the last watering. Without a readable one both parts are empty, but
    // lastTime is still set, which marks the time as being edited.
    this.lastTime.set(readLastTime(this.status()?.last_irri_end_time ?? ''));
  }

  protected async onChangeLastTime(): Promise<void> {
    const { uis } = this;
    // Made into text before anything is awaited, so later picks do not alter what is sent. It is
    // undefined while date or time is missing, and then the machine is not asked.
    const time = lastTimeText(this.lastTime() ?? { date: '', time: '' });
    if (this.page.refusesVisitor(uis.visitor)) return;
    if (!time) {
      void this.message.mention(uis.failed, uis.timeRefused);
      return;
    }
    const isChanged = await this.command(
      uis.timeChanged,
      (machine, order, id) =>
        order.start('last time', () => this.timeUpdate.send(machine, id, time)),
      uis.timeRefused,
    );
    // After a failure the picked time stays for another try. If the user has turned to another
    // group, lastTime belongs to that one and must not be cleared from here.
    if (isChanged) this.lastTime.set(undefined);
  }

  /** True when the machine has accepted and the group still shows. */
  private async command(
    done: string,
    send: (machine: Device, order: CommandOrder, id: string) => Promise<Accepted<void>>,
    refused?: string,
  ): Promise<boolean> {
    const { uis } = this;
    // Held from the start, because group() may be another one by the time the machine answers.
    const { id, name } = this.group();
    const isShown = () => id === this.id();
    // Asked when the message is shown: with the group still on screen there is no prefix,
    // otherwise its name tells which group is meant.
    const matter = () => (isShown() ? '' : `${name}: `);
    const tell = (header: string, text: string) =>
      void this.message.mention(matter() + header, text);
    const sent = await this.page.change(
      (machine) => send(machine, this.order(), id),
      (why, failure) => {
        // A refusal is told with the caller's own text if there is one, else with the reason
        // given. Other failures leave open what the machine did and are told by a toast.
        if (failure instanceof Refusal) tell(uis.failed, refused ?? why);
        else
          void this.message.toast(`${matter()}${uis.statusFailed}\n${changeFailureText(failure)}`);
      },
    );
    if (sent?.value) tell(uis.done, done);
    // Also after a lost answer: the machine may have done it.
    if (isShown()) void this.read();
    return !!sent?.value && isShown();
  }
}

/**
 * False for an undefined status, so a group that has not answered counts as one without a job.
 */
const hasJob = (status?: GroupStatus) => status?.state === QUEUED || status?.state === RUNNING;
