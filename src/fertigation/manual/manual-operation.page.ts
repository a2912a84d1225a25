import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { delay } from '@core/delay';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Latest, Polling } from '@core/polling';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import {
  isCommon,
  recipeRefusal,
  recipeToReset,
  runSettings,
  startRefusal,
  valvesToOpen,
} from './manual-command';
import {
  GroupSwitchQueryService,
  MachineCommandService,
  ManualControlCommandService,
  ManualStatusQueryService,
  ProcessResult,
  ValveQueueUpdateService,
} from './manual-messages';
import { manualOperation } from './manual-operation.texts';
import {
  Activity,
  Entry,
  INITIAL_STATE,
  ManualEvent,
  ManualState,
  RecipeMode,
  Valve,
  ValveState,
  hasUnsent,
  isRefreshDue,
  reduce,
  shownQueue,
} from './manual-state';

const REFRESH_MS = 5000;
/** The machine opens its valves a moment after it has accepted. */
const VALVES_MOVE_MS = 1500;

const COMMAND_FAILED: Record<Activity, string> = {
  fertilizer: '提交手动命令错误[施肥]',
  drainage: '提交手动命令错误[排水]',
  valves: '提交手动命令错误[开关]',
};

const RESET_RESULTS: Record<ProcessResult, readonly [header: string, text: string]> = {
  done: ['重置成功', '相同参数下，下次将重新调配水肥'],
  mixing: ['重置失败', '正在配肥中，请在停止配肥的情况下重置比例'],
  invalid: ['重置失败', '无效指令'],
  unknown: ['未知结果', '请联系系统提供商'],
  'no answer': ['通讯异常', '请联系系统提供商'],
};

type Command =
  'start' | 'stop' | 'append' | 'fertilizer' | 'drainage' | 'valve' | 'queue' | 'reset';

/** The machine takes a while until its answers tell of these. */
const SETTLING: readonly Command[] = ['start', 'fertilizer', 'drainage'];

/** Runs a fertigation machine by hand. */
@Component({
  selector: 'app-manual-operation',
  imports: [
    IonButton,
    IonContent,
    CommandButtonComponent,
    InputFieldComponent,
    PageHeaderComponent,
    RadioChoiceComponent,
  ],
  providers: [
    DEVICE_PAGE,
    ManualStatusQueryService,
    GroupSwitchQueryService,
    ManualControlCommandService,
    ValveQueueUpdateService,
    MachineCommandService,
  ],
  templateUrl: './manual-operation.page.html',
  styleUrls: ['../../core/ui/cards.scss', './manual-operation.page.scss'],
})
export class ManualOperationPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly runs = inject(ManualStatusQueryService);
  private readonly valves = inject(GroupSwitchQueryService);
  private readonly control = inject(ManualControlCommandService);
  private readonly queue = inject(ValveQueueUpdateService);
  private readonly machine = inject(MachineCommandService);

  protected readonly uis = textsOf(manualOperation);
  protected readonly modes: readonly { value: RecipeMode; text: string }[] = [
    { value: 'dilution', text: this.uis.constant_ratio_dilution },
    { value: 'adjust', text: this.uis.the_target_adjustment },
  ];
  protected readonly shares: readonly { entry: Entry; label: string }[] = [
    { entry: 'a', label: this.uis.A_fat_proportion },
    { entry: 'b', label: this.uis.B_fat_proportion },
    { entry: 'c', label: this.uis.C_fat_proportion },
    { entry: 'd', label: this.uis.E_fat_proportion },
    { entry: 'e', label: this.uis.F_fat_proportion },
    { entry: 'f', label: this.uis.G_fat_proportion },
  ];

  protected readonly state = this.page.perDevice<ManualState>(() => INITIAL_STATE);
  protected readonly queued = computed(() => shownQueue(this.state()));
  protected readonly hasUnsent = computed(() => hasUnsent(this.state()));
  /** What the chosen way of mixing aims at */
  protected readonly targets = computed<readonly { entry: Entry; label: string; unit?: string }[]>(
    () => {
      const { mode, phWay } = this.state();
      const ph = { entry: 'ph', label: this.uis.target_PH } as const;
      return [
        ...(mode === 'adjust'
          ? ([{ entry: 'ec', label: this.uis.target_EC, unit: 'mS/c' }] as const)
          : ([
              { entry: 'water', label: this.uis.pure_water_proportion },
              { entry: 'acid', label: this.uis.acid_and_alkali },
            ] as const)),
        ...(phWay === 'not_adjust' ? [] : [ph]),
      ];
    },
  );
  protected readonly mayCommand = computed(
    () => this.state().isRunKnown && this.state().areValvesKnown && !this.underWay(),
  );
  protected readonly underWay = this.page.perDevice<Command | undefined>(() => undefined);
  /** Only answers to the latest questions count; none that were asked before a command. */
  private readonly asked = new Latest();
  private readonly polling = new Polling({
    everyMs: REFRESH_MS,
    ask: () => this.tick(),
    take: () => undefined,
  });

  private readonly troubles = new Set<string>();

  constructor() {
    this.page.whenOpened(() => {
      this.underWay.set(undefined);
      this.polling.start();
    });
    this.page.whenLeft(() => this.polling.stop());
  }

  protected nameOf(valve: Valve): string {
    return valve.name ?? '未定义';
  }

  protected type(entry: Entry, text: string): void {
    this.dispatch({ type: 'typed', entry, text });
  }

  protected dispatch(event: ManualEvent): void {
    this.state.update((state) => reduce(state, event));
  }

  protected async onStart(): Promise<void> {
    if (this.refusesVisitor()) return;
    const state = this.state();
    if (state.running) return this.stop();
    const refusal = startRefusal(state);
    if (refusal) void this.message.mention('错误', refusal);
    else await this.run('start', state.activity, valvesToOpen(state));
  }

  protected async appendvalves(): Promise<void> {
    if (this.refusesVisitor()) return;
    if (this.queued().some(isCommon)) {
      void this.message.toast('追加模式不允许中途修改公共开关');
    } else await this.run('append', this.state().activity, valvesToOpen(this.state()));
  }

  /** Puts a closed valve into the queue, closes an open one. */
  protected async handlerThisValve(valve: ValveState): Promise<void> {
    if (!valve.open) {
      // Nobody could say what would be watered.
      if (valve.name === undefined) void this.message.toast('未定义的阀门不能打开');
      else this.dispatch({ type: 'valve picked', valve });
      return;
    }
    if (this.refusesVisitor()) return;
    if (!(await this.page.ask('提示', `确定关闭${this.nameOf(valve)}吗?`))) return;
    await this.run('valve', this.state().activity, [{ ...valve, open: false }]);
  }

  protected async removeFromAppend(valve: Valve): Promise<void> {
    if (this.refusesVisitor()) return;
    if (!(await this.page.ask('提示', `确定删除${this.nameOf(valve)}吗?`))) return;
    const removed = { type: 'valve removed', valve } as const;
    const rest = shownQueue(reduce(this.state(), removed));
    // Without a queue in the machine, the valve has only been picked here.
    const isDone =
      !this.state().hasQueue ||
      (await this.command('queue', (machine) => this.queue.send(machine, rest), '提交错误:'));
    if (isDone) this.dispatch(removed);
    if (isDone) await this.refresh();
  }

  protected async onFert(): Promise<void> {
    if (this.refusesVisitor()) return;
    const state = this.state();
    const isOn = state.activity === 'fertilizer';
    const refusal = isOn ? undefined : recipeRefusal(state);
    if (refusal) void this.message.mention('提示', refusal);
    else await this.run('fertilizer', isOn ? 'valves' : 'fertilizer', valvesToOpen(state));
  }

  protected async onDrainage(): Promise<void> {
    if (this.refusesVisitor()) return;
    const { activity, lastSent } = this.state();
    await this.run('drainage', activity === 'drainage' ? 'valves' : 'drainage', lastSent);
  }

  protected async onReset(): Promise<void> {
    if (this.refusesVisitor()) return;
    const recipe = recipeToReset(this.state());
    if (!recipe) return this.refuseNumber();
    this.dispatch({ type: 'command under way' });
    const { ec, a, b, c, d } = this.state().entries;
    const question = [
      '是否重置',
      `目标EC[${ec}]`,
      `母液比列[${a}:${b}:${c}:${d}]`,
      '的配方',
      '点击"Ok"重置',
      '点击"Cancel"取消',
    ];
    if (!(await this.page.ask('警告', question.join('\n')))) return;
    const answer = await this.page.send(
      (machine) => this.machine.resetRecipe(machine, recipe),
      () => void this.message.toast('查询名称配置异常3'),
    );
    if (answer) void this.message.mention(...RESET_RESULTS[answer.value]);
  }

  private async stop(): Promise<void> {
    const { valves } = this.state();
    const stop = (machine: Device) => this.control.stop(machine, valves);
    if (!(await this.command('stop', stop, '关闭灌溉异常'))) return;
    this.dispatch({ type: 'stopped' });
    await this.refresh();
  }

  /** Starts a run, or changes the one that goes on. */
  private async run(
    what: Command,
    activity: Activity,
    valves: readonly ValveState[],
  ): Promise<void> {
    const settings = runSettings(this.state(), activity);
    if (!settings) return this.refuseNumber();
    if (SETTLING.includes(what)) this.dispatch({ type: 'command under way' });
    const run = (machine: Device) => this.control.run(machine, valves, settings);
    if (!(await this.command(what, run, COMMAND_FAILED[activity]))) return;
    this.dispatch({ type: 'command accepted', activity, valves, isStart: what === 'start' });
    const isCurrent = this.page.moment();
    await this.refresh();
    await delay(VALVES_MOVE_MS);
    if (isCurrent()) await this.refresh();
  }

  /** True when the machine has accepted. A stop waits for nothing. */
  private async command(
    what: Command,
    send: (machine: Device) => Promise<void>,
    failed: string,
  ): Promise<boolean> {
    if (this.underWay() && what !== 'stop') return false;
    this.underWay.set(what);
    const isCurrent = this.page.moment();
    const answer = await this.page.send(
      send,
      (why) => void this.message.toast(`${failed}\n${why}`),
    );
    if (!isCurrent()) return false;
    this.underWay.set(undefined);
    // Answers to earlier questions tell how it was before the command.
    this.asked.cancel();
    if (!answer) {
      this.dispatch({ type: 'command failed' });
      void this.refresh();
    }
    return !!answer;
  }

  private async tick(): Promise<void> {
    const isDue = isRefreshDue(this.state());
    this.dispatch({ type: 'tick' });
    if (isDue) await this.refresh();
  }

  private async refresh(): Promise<void> {
    const isCurrent = this.asked.next();
    const read = async <T>(
      ask: (machine: Device) => Promise<T>,
      take: (reply: T) => ManualEvent,
      failed: string,
    ) => {
      const answer = await this.page.send(ask, () => this.tellOnce(failed));
      if (!answer || !isCurrent()) return;
      this.troubles.delete(failed);
      this.dispatch(take(answer.value));
    };
    await Promise.all([
      read(
        (machine) => this.runs.send(machine),
        (run) => ({ type: 'run read', run }),
        '查询状态异常',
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

  /** Not every five seconds while the machine is out of reach. */
  private tellOnce(trouble: string): void {
    if (!this.troubles.has(trouble)) void this.message.toast(trouble);
    this.troubles.add(trouble);
  }

  private refuseNumber(): void {
    void this.message.mention('错误', '请输入有效的数字');
  }

  private refusesVisitor(): boolean {
    return this.page.refusesVisitor('提示', '游客无此权限');
  }
}
