import { Injectable, computed, inject } from '@angular/core';
import { CutReply, changeFailureText } from '@core/failure';
import { Accepted, CommandOrder, commandOrderOf } from '@core/command-order';
import { delay } from '@core/delay';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Asker, Latest, Polling } from '@core/polling';
import { ReadingState } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ValveNameConfigService } from '../valve-names';
import {
  RunChange,
  RunCommand,
  RunRefusal,
  closingCommand,
  queueWithout,
  runCommand,
} from './manual-command';
import {
  GroupSwitchQueryService,
  MachineCommandService,
  ManualControlCommandService,
  ManualStatusQueryService,
  ValveQueueUpdateService,
} from './manual-messages';
import { manualOperation } from './manual-operation.texts';
import {
  Activity,
  Edit,
  INITIAL_STATE,
  MachineReading,
  ManualEvent,
  ManualState,
  Valve,
  ValvesReading,
  isRefreshDue,
  isStatus,
  onto,
  reduce,
} from './manual-state';

const REFRESH_MS = 5000;
/** The machine moves its valves a moment after it has accepted, and until then tells how they were. */
const VALVES_MOVE_MS = 1500;

const FAILED: Record<Activity, string> = {
  fertilizer: '提交手动命令错误[施肥]\n',
  drainage: '提交手动命令错误[排水]\n',
  valves: '提交手动命令错误[开关]\n',
};

/** From these on water may run, whatever becomes of the answer. */
const CHANGES: readonly RunChange[] = ['start', 'append', 'fertilizer', 'drainage'];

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

  private readonly uis = textsOf(manualOperation);
  private readonly current = this.page.perDevice<ManualState>(() => INITIAL_STATE);
  readonly state = this.current.asReadonly();
  private readonly order = computed(() => commandOrderOf(this.page.device(), 'run'));
  readonly isStopping = computed(() => this.order().isStopping());
  /** Nothing is started before the machine has told how it stands. */
  readonly isReady = computed(
    () => this.state().isRunKnown && this.state().areValvesKnown && !this.isStopping(),
  );
  /** Unless it is known that nothing runs, the operator can stop it. */
  readonly mayRun = computed(() => {
    const { isRunKnown, running } = this.state();
    return !isRunKnown || running || CHANGES.some((change) => this.isUnderWay(change));
  });

  /** Only answers to the latest questions count, and none that were asked before a command. */
  private readonly asked = new Latest();
  /** Readings that fail, with the reasons */
  private readonly troubles = this.page.perDevice<ReadonlyMap<string, string>>(() => new Map());
  /** Set while the screen does not show how the machine stands */
  readonly trouble = computed<ReadingState | undefined>(() => {
    const [failure] = this.troubles().values();
    return failure === undefined ? undefined : { failure };
  });
  /** What was accepted last shows in the machine's answers. */
  private moved = Promise.resolve();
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

  isUnderWay(change: RunChange | 'close' | 'unqueue', valve?: Valve): boolean {
    return this.order().isUnderWay(nameOf(change, valve));
  }

  /** Starts a run or changes the one that goes on. Gives the reason when that cannot be as it is set up. */
  async change(change: RunChange, activity?: Activity): Promise<RunRefusal | undefined> {
    const shown = this.state();
    const tapped = runCommand(shown, change, activity);
    if (typeof tapped === 'string') return tapped;
    const mayRun = this.mayRun();
    if (change !== 'append') this.dispatch({ type: 'command under way' });
    await this.command(change, tapped.activity, shown.edits, (now) => {
      const state = onto(now, shown);
      // Somebody else has begun a run, which is theirs, or ended the one that was to be changed.
      if (state.running !== mayRun) return 'changedElsewhere';
      return runCommand(state, change, activity);
    });
    return undefined;
  }

  close(valve: Valve): Promise<void> {
    return this.command(nameOf('close', valve), this.state().activity, [], (now) =>
      closingCommand(valve, now),
    );
  }

  async stop(): Promise<void> {
    const { valves, picked } = this.state();
    const stopped = await this.send(
      (machine, order) => order.stop(() => this.moving(this.control.stop(machine, valves))),
      '关闭灌溉异常\n',
    );
    if (!stopped) return;
    this.dispatch({ type: 'stopped', picked });
    await this.refreshTwice();
  }

  async removeQueued(valve: Valve): Promise<void> {
    const { picked } = this.state();
    this.dispatch({ type: 'valve unpicked', valve });
    const removed = await this.send(
      (machine, order) =>
        order.start(
          nameOf('unqueue', valve),
          async (valves: ValvesReading) => {
            const queue = queueWithout(valve, picked, valves);
            if (queue) await this.queue.send(machine, queue);
          },
          () => this.valves.send(machine),
        ),
      '提交错误:',
    );
    if (removed) await this.refresh();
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

  /** What it tells the machine rests on how that stands when its turn comes. */
  private async command(
    name: string,
    activity: Activity,
    edits: readonly Edit[],
    commandFor: (now: MachineReading) => RunCommand | RunRefusal,
  ): Promise<void> {
    const sent = await this.send(
      (machine, order) =>
        order.start(
          name,
          async (command: RunCommand | RunRefusal) => {
            if (typeof command === 'string') throw new Error(this.uis[command]);
            await this.moving(this.control.run(machine, command.valves, command.settings));
            return command;
          },
          async () => commandFor(await this.inquire(machine)),
        ),
      FAILED[activity],
    );
    if (!sent) return;
    this.dispatch({ type: 'command accepted', ...sent.value, edits, isStart: name === 'start' });
    await this.refreshTwice();
  }

  private async moving(accepted: Promise<void>): Promise<void> {
    await accepted;
    this.moved = delay(VALVES_MOVE_MS);
  }

  private async refreshTwice(): Promise<void> {
    const isCurrent = this.page.moment();
    await this.refresh();
    await this.moved;
    if (isCurrent()) await this.refresh();
  }

  private async inquire(machine: Device): Promise<MachineReading> {
    await this.moved;
    const [run, valves, status] = await Promise.all([
      this.runs.send(machine),
      this.valves.send(machine),
      this.machine.status(machine),
    ]);
    if (!isStatus(status)) throw new CutReply();
    return { run, valves, status };
  }

  /** Gives nothing when the machine did not accept, or a stop came after it. */
  private async send<T>(
    command: (machine: Device, order: CommandOrder) => Promise<Accepted<T>>,
    failed: string,
  ): Promise<Accepted<T>> {
    const isCurrent = this.page.moment();
    const answer = await this.page.change(
      (machine) => command(machine, commandOrderOf(machine, 'run')),
      (_, failure) => void this.message.toast(failed + changeFailureText(failure)),
    );
    if (!isCurrent()) return undefined;
    // Answers to earlier questions tell how it was before the command.
    this.asked.cancel();
    if (!answer) this.dispatch({ type: 'command failed' });
    if (!answer?.value) void this.refresh();
    return answer?.value;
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

const nameOf = (change: string, valve?: Valve) =>
  valve ? `${change} ${valve.board}_${valve.index}` : change;
