import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { Refusal, changeFailureText, failureText } from '@core/failure';
import { Device } from '@core/device';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { currentLanguage, textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { Polling } from '@core/polling';
import { ReadingState } from '@core/reading';
import { MACHINE_COMMAND } from '@core/services/machine-files';
import { CommandDirective } from '@core/ui/command.directive';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { LiveValuesComponent } from '@core/ui/live-values.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { TurningButton } from '@core/ui/stray-tap';
import {
  IDLE_TEST,
  OUTPUTS,
  OutputTest,
  Tank,
  TestOutput,
  asAccepted,
  asReported,
  isTesting,
  litres,
  switchOutput,
  switchTank,
  testCommand,
} from './output-test';
import {
  LIQUORS,
  Liquor,
  RecyclerCommandService,
  RecyclerState,
  isAtRest,
} from './recycler-command';
import { recyclerDebug } from './recycler-debug.texts';

const INQUIRY_MS = 5000;

type Option = 'showsEcPh' | 'addsDoses' | 'feeds';
/** The button or switch whose command is under way */
type Pressed = Tank | TestOutput | Option | 'start' | typeof NEXT_BATCH;
type Change = (test: OutputTest) => OutputTest;

/** Of the test: before the first answer no output, and after a lost one not whether it still runs */
type Knowledge = 'nothing' | 'part' | 'all';

const RECYCLER = 'recycler';
const NEXT_BATCH = 'next batch';
const FAILED = '操作失败';

/** Switches the outputs of a machine's recycler one by one, to see whether they work. */
@Component({
  selector: 'app-recycler-debug',
  imports: [
    CommandDirective,
    IonButton,
    IonContent,
    CommandButtonComponent,
    InputFieldComponent,
    LiveValuesComponent,
    OutputSwitchComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
  ],
  providers: [DEVICE_PAGE, RecyclerCommandService],
  templateUrl: './recycler-debug.page.html',
  styleUrls: ['../../core/ui/cards.scss', './recycler-debug.page.scss'],
})
export class RecyclerDebugPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly recycler = inject(RecyclerCommandService);

  protected readonly uis = textsOf(recyclerDebug);
  protected readonly isEnglish = currentLanguage() === 'en';
  protected readonly recyclerOutputs = OUTPUTS.filter(({ board }) => board === 'recycler');
  protected readonly machineOutputs = OUTPUTS.filter(({ board }) => board === 'machine');
  protected readonly tanks: readonly { tank: Tank; label: string }[] = [
    { tank: '0', label: this.uis.agroup },
    { tank: '1', label: this.uis.bgroup },
  ];
  protected readonly liquors = LIQUORS.map((liquor) => ({
    liquor,
    label: liquor === 'acid' ? this.uis.acid : liquor.toUpperCase() + this.uis.motherliquor,
  }));

  protected readonly feed = [
    { key: 'seconds', before: this.uis.each },
    { key: 'ec', before: `${this.uis.secondsec}<` },
    { key: 'ph', before: 'PH>' },
  ] as const;

  protected readonly test = this.page.perDevice<OutputTest>(() => IDLE_TEST);
  private readonly state = this.page.perDevice<RecyclerState | undefined>(() => undefined);
  protected readonly readings = computed(() => {
    const state = this.state();
    const ec = (value = '') => `ec=${fromScaled(value, 1000)}`;
    const ph = (value = '') => `ph=${fromScaled(value, 10)}`;
    return {
      tank: `${ec(state?.ec)}.${ph(state?.ph)}`,
      machine: `${ec(state?.machineEc)},${ph(state?.machinePh)}`,
    };
  });
  protected readonly order = computed(() => this.page.orderOf(RECYCLER));
  private readonly known = this.page.perDevice<Knowledge>(() => 'nothing');
  /** Unless it is known that no test runs, the operator can stop it. */
  protected readonly mayRun = computed(() => {
    const isChanging = this.order().isUnderWay('stop') || this.order().isUnderWay('start');
    return this.known() !== 'all' || this.test().isRunning || isChanging;
  });
  private readonly failure = this.page.perDevice<string | undefined>(() => undefined);
  protected readonly reading = computed<ReadingState>(() => {
    const failure = this.failure();
    if (this.known() !== 'nothing') return 'done';
    return failure === undefined ? 'under way' : { failure };
  });

  private readonly button = new TurningButton();
  protected readonly inquiry = new Polling({
    everyMs: INQUIRY_MS,
    ask: (asker) => this.inquire(asker(this.page.device())),
    take: (state) => {
      this.state.set(state);
      const hasTurned = this.known() === 'all' && isTesting(state) !== this.test().isRunning;
      // What is told while a command is under way may be of before.
      const isTurned = hasTurned && !this.order().isBusy();
      if (isTurned) {
        this.button.turn();
        if (!isTesting(state)) void this.message.toast(this.uis.endedElsewhere);
      }
      // What is chosen for the next test is nothing that the machine knows of.
      if (isTurned || this.known() !== 'all') this.test.update((test) => asReported(test, state));
      this.known.set('all');
    },
    fail: (failure) => this.failure.set(failureText(failure)),
  });

  constructor() {
    this.page.whenOpened(() => {
      this.known.set('nothing');
      this.failure.set(undefined);
      this.inquiry.start();
    });
    this.page.whenLeft(() => this.inquiry.stop());
  }

  protected dosed(liquor: Liquor): string {
    const dose = this.state()?.dosed[liquor];
    // The break without a width keeps it off the next field on a narrow phone.
    return dose === undefined ? '' : `/\u200B${litres(dose).toFixed(2)}`;
  }

  protected type(part: 'doses' | 'feed', key: string, text: string): void {
    this.test.update((test) => ({ ...test, [part]: { ...test[part], [key]: text } }));
  }

  protected async startOrStop(): Promise<void> {
    if (this.button.hasJustTurned() || this.refusesVisitor()) return;
    if (this.mayRun()) await this.stop();
    else if (this.test().tankOn === undefined) {
      void this.message.mention('配液失败', '请选择一个配液对象');
    } else await this.command('start', (test) => ({ ...test, isRunning: true }));
  }

  protected switchTank(tank: Tank): Promise<void> {
    const isOn = this.test().tankOn !== tank;
    return this.changeTest(tank, (test) => switchTank(test, tank, isOn));
  }

  protected switchOutput(output: TestOutput): Promise<void> {
    const isOn = !this.test().on.has(output);
    return this.changeTest(output, (test) => switchOutput(test, output, isOn));
  }

  protected toggle(option: Option): Promise<void> {
    const isOn = !this.test()[option];
    return this.changeTest(option, (test) => ({ ...test, [option]: isOn }));
  }

  protected async nextBatch(): Promise<void> {
    if (!this.test().isRunning || this.refusesVisitor()) return;
    await this.command(NEXT_BATCH, (test) => ({ ...test, addsDoses: true, feeds: false }));
  }

  private inquire(machine: Device): Promise<RecyclerState> {
    return this.recycler.send(machine, { command: MACHINE_COMMAND.inquiry });
  }

  /** Before the test begins, a change only says how it shall begin. */
  private async changeTest(pressed: Pressed, change: Change): Promise<void> {
    if (!this.mayRun()) this.test.update(change);
    else if (!this.refusesVisitor()) await this.command(pressed, change);
  }

  private async stop(): Promise<void> {
    const stopped = await this.page.stop(
      RECYCLER,
      (machine) => this.recycler.send(machine, { command: MACHINE_COMMAND.stop }),
      (_, failure) => {
        this.tell(failure);
        // Also when it was refused: a start from before it may go on, whose answer counts no more.
        this.inquireAnew();
      },
    );
    if (!stopped) return;
    this.test.update((test) => ({ ...test, isRunning: false }));
    this.accepted(stopped.value);
  }

  /**
   * A command tells the machine of all outputs: those that others have switched stay as they are. The screen
   * follows when the machine has accepted.
   */
  private async command(pressed: Pressed, change: Change): Promise<void> {
    const commandFor = (test: OutputTest) => testCommand(change(test), pressed === NEXT_BATCH);
    const { uis } = this;
    const tapped = this.test();
    const { doses, feed } = tapped;
    if (!commandFor(tapped)) {
      void this.message.mention('提示', uis.wrongNumber);
      return;
    }
    const device = this.page.device();
    const isShown = () => this.page.device() === device;
    const isStart = pressed === 'start';
    const sent = await this.page.command(
      RECYCLER,
      {
        name: pressed,
        lookUp: (machine) => this.inquire(machine),
        send: async (machine, now: RecyclerState) => {
          // With what the commands before this one have changed; of the fields what stood there at the tap.
          const test = { ...(isShown() ? this.test() : tapped), doses, feed };
          if (!(isStart ? isAtRest(now.mode) : isTesting(now))) {
            if (isStart || test.isRunning)
              throw new Error(isStart ? uis.atWork : uis.endedElsewhere);
            // The start before it has failed: now it says how the next one shall begin.
            if (isShown()) this.test.update(change);
            return now;
          }
          const command = commandFor(asReported(test, now));
          if (!command) throw new Error(uis.wrongNumber);
          const answer = await this.recycler.send(machine, command);
          if (isShown()) {
            this.test.update((shown) => asAccepted(change(asReported(shown, now)), answer));
          }
          return answer;
        },
      },
      this.failed,
    );
    if (sent) this.accepted(sent.value);
  }

  private accepted(state: RecyclerState): void {
    this.state.set(state);
    if (this.known() === 'part') this.known.set('all');
    // What was asked before tells how it was then.
    this.inquiry.start();
  }

  /** After a refusal all is as it was. */
  private readonly failed = (_: string, failure: unknown) => {
    this.tell(failure);
    if (!(failure instanceof Refusal)) this.inquireAnew();
  };

  /** In passing: a dialog that comes late would lie over the stop. */
  private tell(failure: unknown): void {
    const isRefused = failure instanceof Refusal;
    void this.message.toast(isRefused ? FAILED : changeFailureText(failure, `${FAILED}\n`));
  }

  /** Only the machine can tell what has become of the test. */
  private inquireAnew(): void {
    if (this.known() === 'all') this.known.set('part');
    this.inquiry.start();
  }

  private refusesVisitor(): boolean {
    return this.page.refusesVisitor('提示', '游客无权操控系统');
  }
}
