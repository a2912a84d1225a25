import { Injectable, computed, inject } from '@angular/core';
import { commandOrderOf } from '@core/command-order';
import { delay } from '@core/delay';
import { Device, forChange } from '@core/device';
import { DevicePage } from '@core/device-page';
import { Asker, Latest, Polling } from '@core/polling';
import { ReadingState } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter, changeFailureText } from '@core/ui/alert-toast-presenter';
import { ValveNameConfigService } from '../valve-names';
import { isEndless, runSettings } from './manual-command';
import {
  GroupSwitchQueryService,
  MachineCommandService,
  ManualControlCommandService,
  ManualStatusQueryService,
  ValveQueueUpdateService,
} from './manual-messages';
import {
  Activity,
  INITIAL_STATE,
  ManualEvent,
  ManualState,
  Valve,
  ValveState,
  holds,
  isRefreshDue,
  reduce,
  shownQueue,
} from './manual-state';

const REFRESH_MS = 5000;
/** The machine opens its valves a moment after it has accepted. */
const VALVES_MOVE_MS = 1500;

const FAILED: Record<Activity, string> = {
  fertilizer: '提交手动命令错误[施肥]\n',
  drainage: '提交手动命令错误[排水]\n',
  valves: '提交手动命令错误[开关]\n',
};

export type Command = 'start' | 'stop' | 'append' | 'fertilizer' | 'drainage' | 'valve' | 'queue';

/** The machine takes a while until its answers tell of these. */
const SETTLING: readonly Command[] = ['start', 'fertilizer', 'drainage'];

/** From these on water may run, whatever becomes of the answer. */
const OPENING: readonly Command[] = ['start', 'append', 'fertilizer', 'drainage'];

/** What shuts water off waits for no other command. */
const URGENT: readonly Command[] = ['stop', 'valve'];

/** The run of the machine on screen: followed while the page is open, and commanded. */
@Injectable()
export class ManualRun {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly auth = inject(DeviceAuthService);
  private readonly runs = inject(ManualStatusQueryService);
  private readonly valves = inject(GroupSwitchQueryService);
  private readonly control = inject(ManualControlCommandService);
  private readonly queue = inject(ValveQueueUpdateService);
  private readonly machine = inject(MachineCommandService);
  private readonly names = inject(ValveNameConfigService);

  private readonly current = this.page.perDevice<ManualState>(() => INITIAL_STATE);
  readonly state = this.current.asReadonly();
  private readonly commands = this.page.perDevice<readonly Command[]>(() => []);
  readonly isBusy = computed(() => this.commands().length > 0);
  readonly isStopping = computed(() => this.commands().includes('stop'));
  /** Nothing is started before the machine has told how it stands. */
  readonly isReady = computed(
    () => this.state().isRunKnown && this.state().areValvesKnown && !this.isBusy(),
  );
  /** Unless it is known that nothing runs, the operator can stop it. */
  readonly mayRun = computed(() => {
    const { isRunKnown, running } = this.state();
    return !isRunKnown || running || this.commands().some((one) => OPENING.includes(one));
  });

  /** A run that a stop has overtaken is not shown as begun. */
  private stops = 0;

  /** Only answers to the latest questions count, and none that were asked before a command. */
  private readonly asked = new Latest();
  /** Readings that fail, with the reasons */
  private readonly troubles = this.page.perDevice<ReadonlyMap<string, string>>(() => new Map());
  /** Set while the screen does not show how the machine stands */
  readonly trouble = computed<ReadingState | undefined>(() => {
    const [failure] = this.troubles().values();
    return failure === undefined ? undefined : { failure };
  });
  private readonly polling = new Polling({
    everyMs: REFRESH_MS,
    ask: (asker) => this.tick(asker),
    take: () => undefined,
  });

  /** Without its name no valve can be opened: the machine is asked until it tells them. */
  private readonly naming: Polling<void> = new Polling({
    everyMs: REFRESH_MS,
    ask: (asker) => this.names.load(asker(this.page.device())),
    take: () => {
      this.naming.stop();
      void this.refresh();
    },
  });

  follow(): void {
    this.commands.set([]);
    this.polling.start();
    this.naming.start();
    void this.signIn();
  }

  leave(): void {
    this.polling.stop();
    this.naming.stop();
  }

  dispatch(event: ManualEvent): void {
    this.current.update((state) => reduce(state, event));
  }

  /** Starts a run or changes the one that goes on. Gives the reason when nothing was sent. */
  async run(
    what: Command,
    activity: Activity,
    valves: readonly ValveState[],
  ): Promise<'wrongNumber' | 'endless' | undefined> {
    const settings = runSettings(this.state(), activity);
    if (!settings) return 'wrongNumber';
    const isOpening = what === 'start' || what === 'append' || activity !== 'valves';
    if (isOpening && what !== 'valve' && isEndless(settings)) return 'endless';
    if (SETTLING.includes(what)) this.dispatch({ type: 'command under way' });
    const isCurrent = this.page.moment();
    const stopsBefore = this.stops;
    const isWanted = () => isCurrent() && this.stops === stopsBefore;
    const run = (machine: Device) => {
      const order = commandOrderOf(machine, 'run');
      const send = () => this.control.run(machine, valves, settings);
      return URGENT.includes(what) ? order.stop(send) : order.start(what, send);
    };
    const isAccepted = await this.command(what, run, FAILED[activity]);
    if (isAccepted && !isWanted()) await this.refresh();
    else if (isAccepted) {
      this.dispatch({ type: 'command accepted', activity, valves, isStart: what === 'start' });
      await this.refresh();
      await delay(VALVES_MOVE_MS);
      if (isCurrent()) await this.refresh();
    }
    return undefined;
  }

  async stop(): Promise<void> {
    this.stops++;
    const { valves } = this.state();
    const stop = (machine: Device) =>
      commandOrderOf(machine, 'run').stop(() => this.control.stop(machine, valves));
    if (!(await this.command('stop', stop, '关闭灌溉异常\n'))) return;
    this.dispatch({ type: 'stopped' });
    await this.refresh();
  }

  /** Others may have changed the queue: a valve that has had its turn meanwhile shall not get another. */
  async removeQueued(valve: Valve): Promise<void> {
    const remove = async (machine: Device) => {
      const valves = await this.valves.send(forChange(machine));
      const before = reduce(this.state(), { type: 'valves read', valves });
      if (!valves.hasQueue || !holds(shownQueue(before), valve)) return;
      const isOpen = (one: Valve) =>
        holds(
          valves.valves.filter(({ open }) => open),
          one,
        );
      const rest = shownQueue(reduce(before, { type: 'valve removed', valve }));
      await this.queue.send(
        machine,
        rest.filter((one) => holds(valves.queued, one) || !isOpen(one)),
      );
    };
    if (!(await this.command('queue', remove, '提交错误:'))) return;
    this.dispatch({ type: 'valve removed', valve });
    await this.refresh();
  }

  private async signIn(): Promise<void> {
    const machine = this.page.device();
    if (this.auth.checkDeviceAuth(machine)) return;
    const isCurrent = this.page.moment();
    const isSignedIn = await this.auth.signInOrLeave(machine, 'machine', isCurrent);
    if (isSignedIn && isCurrent()) await this.refresh();
  }

  async refresh(asker: Asker = (machine) => machine): Promise<void> {
    const isCurrent = this.asked.next();
    const read = async <T>(
      ask: (machine: Device) => Promise<T>,
      take: (reply: T) => ManualEvent,
      failed: string,
      fail: () => void = () => undefined,
    ) => {
      const answer = await this.page.send(
        (machine) => ask(asker(machine)),
        (why) => {
          this.tellOnce(failed, why);
          if (isCurrent()) fail();
        },
      );
      if (!answer || !isCurrent()) return;
      this.troubles.update((all) => new Map([...all].filter(([trouble]) => trouble !== failed)));
      this.dispatch(take(answer.value));
    };
    await Promise.all([
      read(
        (machine) => this.runs.send(machine),
        (run) => ({ type: 'run read', run }),
        '查询状态异常',
        () => this.dispatch({ type: 'run not read' }),
      ),
      read(
        (machine) => this.valves.send(machine),
        (valves) => ({ type: 'valves read', valves }),
        '查询名称配置异常1',
      ),
      read(
        (machine) => this.machine.status(machine),
        (status) => ({ type: 'recipe read', status }),
        '查询名称配置异常2',
      ),
    ]);
  }

  /** True when the machine has accepted. */
  private async command(
    what: Command,
    send: (machine: Device) => Promise<unknown>,
    failed: string,
  ): Promise<boolean> {
    if (this.isBusy() && !URGENT.includes(what)) return false;
    this.commands.update((all) => [...all, what]);
    const isCurrent = this.page.moment();
    const answer = await this.page.send(
      send,
      (_, failure) => void this.message.toast(failed + changeFailureText(failure)),
    );
    if (!isCurrent()) return false;
    this.commands.update((all) => all.filter((_, i) => i !== all.indexOf(what)));
    // Answers to earlier questions tell how it was before the command.
    this.asked.cancel();
    if (!answer) {
      this.dispatch({ type: 'command failed' });
      void this.refresh();
    }
    return !!answer;
  }

  private async tick(asker: Asker): Promise<void> {
    const isDue = isRefreshDue(this.state());
    this.dispatch({ type: 'tick' });
    if (isDue) await this.refresh(asker);
  }

  /** Not every five seconds while the machine is out of reach */
  private tellOnce(trouble: string, why: string): void {
    if (!this.troubles().has(trouble)) void this.message.toast(trouble);
    this.troubles.update((all) => new Map(all).set(trouble, why));
  }
}
