import { Injectable, computed, inject } from '@angular/core';
import { CutReply, changeFailureText, failureText, isAnswerLost } from '@core/failure';
import { delay } from '@core/delay';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Polling } from '@core/polling';
import { ReadingState } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { TurningButton } from '@core/ui/stray-tap';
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

/** What all commands here are about */
const RUN = 'run';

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
  private readonly order = computed(() => this.page.orderOf(RUN));
  readonly isStopping = computed(() => this.order().isStopping());
  /** Nothing is started before the machine has told how it stands. */
  readonly isReady = computed(
    () => this.state().isRunKnown && this.state().areValvesKnown && !this.isStopping(),
  );
  /** Unless it is known that nothing runs, the operator can stop it. */
  readonly mayRun = computed(() => {
    const { isRunKnown, running } = this.state();
    const isChanging =
      this.order().isUnderWay('stop') || CHANGES.some((change) => this.isUnderWay(change));
    return !isRunKnown || running || isChanging;
  });

  readonly button = new TurningButton();

  private readonly unread = this.page.perDevice<Unread | undefined>(() => undefined);
  /** Set while the screen does not show how the machine stands */
  readonly trouble = computed<ReadingState | undefined>(() => this.unread());
  /** What was accepted last shows in the machine's answers. */
  private moved = Promise.resolve();
  private readonly polling = new Polling({
    everyMs: REFRESH_MS,
    ask: (asker) => this.read(asker(this.page.device())),
    take: (answers) => this.take(answers),
  });
  readonly isOld = computed(() => this.state().areValvesKnown && this.polling.isOld());

  /** Without its name no valve can be opened: the machine is asked until it tells them. */
  private readonly naming: Polling<void> = new Polling({
    everyMs: REFRESH_MS,
    ask: (asker) => this.names.load(asker(this.page.device())),
    take: () => {
      this.naming.stop();
      this.polling.start();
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

  refresh(): void {
    this.polling.refresh();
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
    const stopped = await this.page.stop(
      RUN,
      (machine) => this.moving(this.control.stop(machine, valves)),
      this.failed('关闭灌溉异常\n', () => true),
    );
    if (stopped) this.follows({ type: 'stopped', picked });
  }

  async removeQueued(valve: Valve): Promise<void> {
    const { picked } = this.state();
    this.dispatch({ type: 'valve unpicked', valve });
    const removed = await this.page.command(
      RUN,
      {
        name: nameOf('unqueue', valve),
        lookUp: (machine) => this.valves.send(machine),
        send: async (machine, valves: ValvesReading) => {
          const queue = queueWithout(valve, picked, valves);
          if (queue) await this.queue.send(machine, queue);
        },
      },
      this.failed('提交错误:'),
    );
    if (removed) this.polling.start();
  }

  private async signIn(): Promise<void> {
    const machine = this.page.device();
    if (this.auth.checkDeviceAuth(machine)) return;
    const isCurrent = this.page.moment();
    const isSignedIn = await this.auth.signInOrLeave(machine, 'machine', isCurrent);
    if (isSignedIn && isCurrent()) this.polling.start();
  }

  /** What would be overwritten by the answer is not asked for. Each answer counts, whatever becomes of the others. */
  private async read(machine: Device): Promise<readonly Answer[]> {
    await this.moved;
    const isDue = isRefreshDue(this.state());
    this.dispatch({ type: 'tick' });
    const answers = [
      answerTo(
        this.valves.send(machine),
        (valves) => ({ type: 'valves read', valves }),
        '查询名称配置异常1',
      ),
    ];
    if (isDue) {
      answers.push(
        answerTo(this.runs.send(machine), (run) => ({ type: 'run read', run }), '查询状态异常', {
          type: 'run not read',
        }),
        answerTo(
          this.machine.status(machine),
          (status) => ({ type: 'recipe read', status }),
          '查询名称配置异常2',
        ),
      );
    }
    return Promise.all(answers);
  }

  private take(answers: readonly Answer[]): void {
    const { isRunKnown, running } = this.state();
    for (const { event } of answers) if (event) this.dispatch(event);
    if (isRunKnown && running !== this.state().running) this.button.turn();
    const unread = answers.find((answer) => answer.unread)?.unread;
    // Not every five seconds while the machine is out of reach
    if (unread && unread.query !== this.unread()?.query) void this.message.toast(unread.query);
    this.unread.set(unread);
    if (unread) throw new Error(unread.failure);
  }

  /** What it tells the machine rests on how that stands when its turn comes. */
  private async command(
    name: string,
    activity: Activity,
    edits: readonly Edit[],
    commandFor: (now: MachineReading) => RunCommand | RunRefusal,
  ): Promise<void> {
    const sent = await this.page.command(
      RUN,
      {
        name,
        lookUp: async (machine) => commandFor(await this.inquire(machine)),
        send: async (machine, command: RunCommand | RunRefusal) => {
          if (typeof command === 'string') throw new Error(this.uis[command]);
          await this.moving(this.control.run(machine, command.valves, command.settings));
          return command;
        },
      },
      this.failed(FAILED[activity]),
    );
    if (!sent) return;
    this.follows({ type: 'command accepted', ...sent.value, edits, isStart: name === 'start' });
  }

  private async moving(accepted: Promise<void>): Promise<void> {
    await accepted;
    this.moved = delay(VALVES_MOVE_MS);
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

  /** What was asked before a command tells how it was then: the machine is asked anew. */
  private follows(event: ManualEvent): void {
    this.dispatch(event);
    this.polling.start();
  }

  /** After a stop that was refused a start from before it may go on, whose answer counts no more. */
  private failed(
    text: string,
    isLost: (failure: unknown) => boolean = isAnswerLost,
  ): (why: string, failure: unknown) => void {
    return (_, failure) => {
      void this.message.toast(text + changeFailureText(failure));
      this.follows({ type: 'command failed', isLost: isLost(failure) });
    };
  }
}

/** What came of a query: an event, and why it failed if it did */
interface Answer {
  readonly event?: ManualEvent;
  readonly unread?: Unread;
}

interface Unread {
  readonly query: string;
  readonly failure: string;
}

async function answerTo<T>(
  reply: Promise<T>,
  eventOf: (reply: T) => ManualEvent,
  query: string,
  event?: ManualEvent,
): Promise<Answer> {
  try {
    return { event: eventOf(await reply) };
  } catch (failure) {
    return { event, unread: { query, failure: failureText(failure) } };
  }
}

const nameOf = (change: string, valve?: Valve) =>
  valve ? `${change} ${valve.board}_${valve.index}` : change;
