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

/**
 * How much the page knows of the test: 'nothing' before the machine's first answer, and 'part' after a failure that
 * leaves open whether the test runs.
 */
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
  /** True unless it is certain that no test runs: as long as one may run, the button stops it. */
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
      // A state that arrives while a command is under way may be older than the command.
      const isTurned = hasTurned && !this.order().isBusy();
      if (isTurned) {
        this.button.turn();
        if (!isTesting(state)) void this.message.toast(this.uis.endedElsewhere);
      }
      // Otherwise the screen stays as it is: the machine does not know what was chosen for the next test.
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
    // The zero-width space lets the text wrap on a narrow phone, where it would run into the next field.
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

  /** While no test runs, the change is only kept for the next start and nothing is sent. */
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
        // Even after a refusal: a start sent before the stop may have succeeded, and its answer is ignored.
        this.inquireAnew();
      },
    );
    if (!stopped) return;
    this.test.update((test) => ({ ...test, isRunning: false }));
    this.accepted(stopped.value);
  }

  /**
   * Starts the test or changes it. Each command sets all outputs, so the machine is asked for them first: those that
   * others have switched stay as they are. The screen follows when the machine has accepted.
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
          // Includes what earlier commands have changed since the tap, but the fields as they were typed at the tap.
          const test = { ...(isShown() ? this.test() : tapped), doses, feed };
          if (!(isStart ? isAtRest(now.mode) : isTesting(now))) {
            if (isStart || test.isRunning)
              throw new Error(isStart ? uis.atWork : uis.endedElsewhere);
            // The start that this change waited for has failed: the change is kept for the next start.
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
    // Asks anew, so that the answer to an earlier inquiry does not bring back an older state.
    this.inquiry.start();
  }

  /** After a refusal nothing has changed; after any other failure the machine has to be asked. */
  private readonly failed = (_: string, failure: unknown) => {
    this.tell(failure);
    if (!(failure instanceof Refusal)) this.inquireAnew();
  };

  /** Shows a toast, because a dialog that opens late would cover the stop button. */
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
