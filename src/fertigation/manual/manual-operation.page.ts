/*
 * Shows a fertigation machine's manual run and turns taps into edits or commands. ManualRun holds
 * the state and polls the machine while the page is open; the signals here are derived from that
 * state, and typed values or picked valves go back as events. Handlers that send something first
 * turn visitors away, then check or ask, and only then call ManualRun. Resetting the recipe is the
 * exception: the page sends it itself, as an order of its own named recipe.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { MachineFileQueryService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Refusal, changeFailureText } from '@core/failure';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { IconComponent } from '@core/ui/icon.component';
import { CommandDirective } from '@core/ui/command.directive';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { PageFilesService } from '../page-files';
import { ValveNameConfigService, valveName } from '../valve-names';
import { isCommon, recipeRefusal, RunRefusal, recipeToReset, startRefusal } from './manual-command';
import {
  GroupSwitchQueryService,
  MachineCommandService,
  ManualControlCommandService,
  ManualStatusQueryService,
  ProcessResult,
  ValveQueueUpdateService,
} from './manual-messages';
import { manualOperation } from './manual-operation.texts';
import { ManualRun } from './manual-run';
import { Entry, RecipeMode, Valve, ValveState, hasUnsent, shownQueue } from './manual-state';

/**
 * One input of the form: entry names the value in the state that it shows and changes through
 * type().
 */
interface Field {
  readonly entry: Entry;
  readonly label: string;
  readonly unit?: string;
}

/**
 * The Record demands a text for each ProcessResult, so a new result does not compile until it has
 * one here. Header and text are joined by a line break for the toast.
 */
const RESET_RESULTS: Record<ProcessResult, readonly [header: string, text: string]> = {
  done: ['重置成功', '相同参数下，下次将重新调配水肥'],
  mixing: ['重置失败', '正在配肥中，请在停止配肥的情况下重置比例'],
  invalid: ['重置失败', '无效指令'],
  unknown: ['未知结果', '请联系系统提供商'],
  'no answer': ['通讯异常', '请联系系统提供商'],
};

/** Runs a fertigation machine by hand. */
@Component({
  selector: 'app-manual-operation',
  imports: [
    CommandDirective,
    IonButton,
    IonContent,
    CommandButtonComponent,
    IconComponent,
    InputFieldComponent,
    LiveValuesComponent,
    PageHeaderComponent,
    RadioChoiceComponent,
    ReadingNoticeComponent,
  ],
  providers: [
    DEVICE_PAGE,
    DeviceAuthService,
    ManualRun,
    ManualStatusQueryService,
    GroupSwitchQueryService,
    ManualControlCommandService,
    ValveQueueUpdateService,
    MachineCommandService,
    MachineFileQueryService,
    PageFilesService,
    ValveNameConfigService,
  ],
  templateUrl: './manual-operation.page.html',
  styleUrls: ['../../core/ui/cards.scss', './manual-operation.page.scss'],
})
export class ManualOperationPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  /**
   * Provided by this component, so the run and its polling belong to this page and are not shared
   * with another one.
   */
  protected readonly run = inject(ManualRun);
  private readonly machine = inject(MachineCommandService);

  /**
   * Must stay above modes and shares, whose initial values read it; class fields are set in the
   * order in which they stand.
   */
  protected readonly uis = textsOf(manualOperation);
  protected readonly modes: readonly { value: RecipeMode; text: string }[] = [
    { value: 'dilution', text: this.uis.constant_ratio_dilution },
    { value: 'adjust', text: this.uis.the_target_adjustment },
  ];
  /**
   * The entries and labels part ways after c: d, e and f are shown as E, F and G.
   */
  protected readonly shares: readonly Field[] = [
    { entry: 'a', label: this.uis.A_fat_proportion },
    { entry: 'b', label: this.uis.B_fat_proportion },
    { entry: 'c', label: this.uis.C_fat_proportion },
    { entry: 'd', label: this.uis.E_fat_proportion },
    { entry: 'e', label: this.uis.F_fat_proportion },
    { entry: 'f', label: this.uis.G_fat_proportion },
  ];

  protected readonly state = this.run.state;
  protected readonly queued = computed(() => shownQueue(this.state()));
  protected readonly hasUnsent = computed(() => hasUnsent(this.state()));
  /**
   * Gives the template a test to call for each valve, with the set built once per change of the
   * queue. The underscore keeps keys apart: board 1, index 13 is 1_13, while board 11, index 3 is
   * 11_3.
   */
  protected readonly isQueued = computed(() => {
    const queued = new Set(this.queued().map(({ board, index }) => `${board}_${index}`));
    return ({ board, index }: Valve) => queued.has(`${board}_${index}`);
  });
  /**
   * The reset has its own order name, so this does not turn busy for commands given under the name
   * of the run.
   */
  protected readonly isResetting = computed(() => this.page.orderOf('recipe').isBusy());
  /** What the chosen way of mixing aims at */
  protected readonly targets = computed(() => {
    const { mode, phWay } = this.state();
    // In the mode adjust the aim is an EC value; otherwise it is the shares of water and acid. The
    // pH is added last in both cases unless phWay is not_adjust, so adjust with a pH aim shows ec,
    // then ph.
    const aims: readonly Field[] =
      mode === 'adjust'
        ? [{ entry: 'ec', label: this.uis.target_EC, unit: 'mS/c' }]
        : [
            { entry: 'water', label: this.uis.pure_water_proportion },
            { entry: 'acid', label: this.uis.acid_and_alkali },
          ];
    const ph: Field = { entry: 'ph', label: this.uis.target_PH };
    return phWay === 'not_adjust' ? aims : [...aims, ph];
  });

  /**
   * Following starts with the opening of the page and not with its creation; leaving stops the
   * polling again.
   */
  constructor() {
    this.page.whenOpened(() => this.run.follow());
    this.page.whenLeft(() => this.run.leave());
  }

  /**
   * Builds the same board_index key under which the valve query looks up names.
   */
  protected nameOf({ board, index, name }: Valve): string {
    return valveName(`${board}_${index}`, name);
  }

  protected type(entry: Entry, text: string): void {
    this.run.dispatch({ type: 'typed', entry, text });
  }

  /**
   * One button both starts and stops. Which of the two a tap means is decided by mayRun(), which
   * is also true while the run is still unknown, so that stopping stays possible then.
   */
  protected async onStart(): Promise<void> {
    // ManualRun turns the button when an answer shows that the run began or ended. A tap right
    // after that was probably aimed at the former meaning and is dropped.
    if (this.run.button.hasJustTurned() || this.refusesVisitor()) return;
    if (this.run.mayRun()) return this.run.stop();
    const state = this.state();
    // startRefusal gives a text ready to show, whereas change() gives a key that refuse() looks
    // up. Failures while sending are reported by ManualRun, so they do not come back here.
    const refusal = startRefusal(state);
    if (refusal) void this.message.mention('错误', refusal);
    else this.refuse(await this.run.change('start'));
  }

  protected async appendvalves(): Promise<void> {
    if (this.refusesVisitor()) return;
    // A single common switch in the queue holds back the whole addition; nothing is sent for the
    // other valves either.
    if (this.queued().some(isCommon)) {
      void this.message.toast('追加模式不允许中途修改公共开关');
    } else this.refuse(await this.run.change('append'));
  }

  /** Puts a closed valve into the queue, closes an open one. */
  protected async handlerThisValve(valve: ValveState): Promise<void> {
    // Picking a valve only dispatches an event and sends nothing, which is why it comes before the
    // check for visitors. A name made of blanks counts as none.
    if (!valve.open) {
      // Nobody could say what would be watered.
      if (!valve.name?.trim()) void this.message.toast('未定义的阀门不能打开');
      else this.run.dispatch({ type: 'valve picked', valve });
      return;
    }
    if (this.refusesVisitor()) return;
    if (!(await this.page.ask('提示', `确定关闭${this.nameOf(valve)}吗?`))) return;
    // ManualRun asks the machine anew before it sends, so the closing rests on the valves as they
    // are then, not as they were when the question was put.
    await this.run.close(valve);
  }

  protected async removeFromAppend(valve: Valve): Promise<void> {
    if (this.refusesVisitor()) return;
    if (!(await this.page.ask('提示', `确定删除${this.nameOf(valve)}吗?`))) return;
    await this.run.removeQueued(valve);
  }

  /**
   * Works as a switch: with the activity fertilizer under way it goes back to valves, otherwise it
   * changes to fertilizer. Only turning on needs a valid recipe, so a wrong entry cannot keep the
   * operator from turning it off.
   */
  protected async onFert(): Promise<void> {
    if (this.refusesVisitor()) return;
    const state = this.state();
    const isOn = state.activity === 'fertilizer';
    const refusal = isOn ? undefined : recipeRefusal(state);
    if (refusal) void this.message.mention('提示', refusal);
    else this.refuse(await this.run.change('fertilizer', isOn ? 'valves' : 'fertilizer'));
  }

  /**
   * The same switch for drainage, which has no recipe to check first.
   */
  protected async onDrainage(): Promise<void> {
    if (this.refusesVisitor()) return;
    const isOn = this.state().activity === 'drainage';
    this.refuse(await this.run.change('drainage', isOn ? 'valves' : 'drainage'));
  }

  protected async onReset(): Promise<void> {
    if (this.refusesVisitor()) return;
    // Fixed before the question is put: what is sent later is this recipe, even if the entries
    // change while the dialog is open.
    const recipe = recipeToReset(this.state());
    if (!recipe) return this.refuse('wrongNumber');
    this.run.dispatch({ type: 'command under way' });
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
    // Yields an answer only on success; failures go to the handler below, which shows them.
    const answer = await this.page.command(
      'recipe',
      {
        name: 'reset',
        // Results other than done arrive as ordinary values and are thrown here as a Refusal, so
        // that the order counts as failed. For mixing its text is the header 重置失败 and the reason
        // below it.
        send: async (machine) => {
          const result = await this.machine.resetRecipe(machine, recipe);
          const text = RESET_RESULTS[result].join('\n');
          if (result !== 'done') throw new Refusal('', text);
          return text;
        },
      },
      (why, failure) => {
        // A Refusal already carries its full text from RESET_RESULTS. Other failures, such as a
        // broken connection, get a heading of their own.
        const isRefused = failure instanceof Refusal;
        const text = isRefused ? why : `查询名称配置异常3\n${changeFailureText(failure)}`;
        void this.message.toast(text);
      },
    );
    if (answer) void this.message.toast(answer.value);
  }

  /**
   * Takes the outcome of change() as it comes: undefined shows nothing, and a reason is the key of
   * its text in both languages.
   */
  private refuse(reason?: RunRefusal): void {
    if (reason) void this.message.mention('错误', this.uis[reason]);
  }

  /**
   * True means that the visitor has been turned away and the caller must return at once. Callers
   * ask before they open a dialog or send.
   */
  private refusesVisitor(): boolean {
    return this.page.refusesVisitor('提示', '游客无此权限');
  }
}
