import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { commandOrderOf } from '@core/command-order';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { currentLanguage, textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { Latest, Polling } from '@core/polling';
import { Reading } from '@core/reading';
import { MACHINE_COMMAND } from '@core/services/machine-files';
import { CommandDirective } from '@core/ui/command.directive';
import {
  AlertToastPresenter,
  changeFailureText,
  isAnswerLost,
} from '@core/ui/alert-toast-presenter';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { OutputSwitchComponent } from '@core/ui/output-switch.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import {
  IDLE_TEST,
  OUTPUTS,
  OutputTest,
  Tank,
  TestOutput,
  asReported,
  isTesting,
  litres,
  switchOutput,
  switchTank,
  testCommand,
  testUnderWay,
} from './output-test';
import {
  LIQUORS,
  Liquor,
  RecyclerCommand,
  RecyclerCommandService,
  RecyclerState,
} from './recycler-command';
import { recyclerDebug } from './recycler-debug.texts';

const INQUIRY_MS = 5000;

type Option = 'showsEcPh' | 'addsDoses' | 'feeds';
/** The button or switch whose command is under way */
type Pressed = Tank | TestOutput | Option | 'start' | 'stop' | 'next batch';

/** Switches the outputs of a machine's recycler one by one, to see whether they work. */
@Component({
  selector: 'app-recycler-debug',
  imports: [
    CommandDirective,
    IonButton,
    IonContent,
    CommandButtonComponent,
    InputFieldComponent,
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

  protected readonly reading = new Reading();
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
  protected readonly underWay = this.page.perDevice<readonly Pressed[]>(() => []);
  /** The machine has told whether it runs a test, and no answer was lost since. */
  private readonly isKnown = this.page.perDevice(() => false);
  /** Unless it is known that no test runs, the operator can stop it. */
  protected readonly mayRun = computed(
    () => !this.isKnown() || this.test().isRunning || this.underWay().includes('start'),
  );
  private readonly commands = new Latest();
  /** Answers to questions from before a command tell how it was then. */
  private readonly asked = new Latest();

  /** The machine hears from the page until the first command. */
  private readonly inquiry = new Polling({
    everyMs: INQUIRY_MS,
    ask: (asker) => this.inquire(asker(this.page.device())),
    take: (state) => this.state.set(state),
  });

  constructor() {
    this.page.whenOpened(() => {
      this.underWay.set([]);
      this.isKnown.set(false);
      void this.read();
    });
    this.page.whenLeft(() => {
      this.inquiry.stop();
      this.reading.cancel();
    });
  }

  protected dosed(liquor: Liquor): string {
    const dose = this.state()?.dosed[liquor];
    return dose === undefined ? '' : `/${litres(dose).toFixed(2)}`;
  }

  protected type(part: 'doses' | 'feed', key: string, text: string): void {
    this.test.update((test) => ({ ...test, [part]: { ...test[part], [key]: text } }));
  }

  protected async startOrStop(): Promise<void> {
    if (this.refusesVisitor()) return;
    this.inquiry.stop();
    if (this.mayRun()) {
      const stop = { command: MACHINE_COMMAND.stop };
      await this.command('stop', stop, (test) => ({ ...test, isRunning: false }));
    } else if (this.test().tankOn === undefined) {
      void this.message.mention('配液失败', '请选择一个配液对象');
    } else await this.changeTest('start', (test) => ({ ...test, isRunning: true }));
  }

  protected switchTank(tank: Tank): Promise<void> {
    return this.changeTest(tank, (test) => switchTank(test, tank));
  }

  protected switchOutput(output: TestOutput): Promise<void> {
    return this.changeTest(output, (test) => switchOutput(test, output));
  }

  protected toggle(option: Option): Promise<void> {
    return this.changeTest(option, (test) => ({ ...test, [option]: !test[option] }));
  }

  protected async nextBatch(): Promise<void> {
    if (!this.test().isRunning || this.refusesVisitor()) return;
    const change = (test: OutputTest) => ({ ...test, addsDoses: true, feeds: false });
    await this.command('next batch', testCommand(change(this.test()), true), change);
  }

  protected async read(): Promise<void> {
    const isCurrent = this.asked.next();
    const isRead = await this.reading.read(
      () => this.inquire(),
      (state) => {
        if (!isCurrent()) return;
        this.state.set(state);
        this.test.set(testUnderWay(state));
        this.isKnown.set(true);
      },
    );
    if (!isRead) return;
    if (isCurrent()) this.inquiry.start(INQUIRY_MS);
    else await this.read();
  }

  private inquire(machine = this.page.device()): Promise<RecyclerState> {
    return this.recycler.send(machine, { command: MACHINE_COMMAND.inquiry });
  }

  /** Before the test begins, a change only says how it shall begin. */
  private async changeTest(
    pressed: Pressed,
    change: (test: OutputTest) => OutputTest,
  ): Promise<void> {
    const next = change(this.test());
    if (!next.isRunning) this.test.set(next);
    else if (!this.refusesVisitor()) await this.command(pressed, testCommand(next), change);
  }

  /** The screen follows when the machine has accepted. A stop waits for nothing. */
  private async command(
    pressed: Pressed,
    command: RecyclerCommand | undefined,
    change: (test: OutputTest) => OutputTest,
  ): Promise<void> {
    if (!command) {
      void this.message.mention('提示', '请输入有效的数字');
      return;
    }
    const isStop = pressed === 'stop';
    if (this.underWay().length > 0 && !isStop) return;
    this.underWay.update((all) => [...all, pressed]);
    const [isNewest, isCurrent] = [this.commands.next(), this.page.moment()];
    const isWanted = () => isNewest() && isCurrent();
    const answer = await this.page.send(
      (machine) => {
        const order = commandOrderOf(machine, 'recycler');
        if (isStop) return order.stop(() => this.recycler.send(machine, command));
        return order.start(pressed, async () => {
          // Somebody else may have stopped the test: any change would begin it anew.
          const isEnded = pressed !== 'start' && !isTesting(await this.inquire(machine));
          return isEnded ? undefined : this.recycler.send(machine, command);
        });
      },
      (_, failure) => {
        const isLost = isAnswerLost(failure);
        void this.message.mention('提示', isLost ? changeFailureText(failure) : '操作失败');
      },
    );
    if (!isCurrent()) return;
    this.underWay.update((all) => all.filter((one) => one !== pressed));
    this.asked.cancel();
    if (answer?.value && !answer.value.value && isWanted())
      void this.message.mention('提示', this.uis.endedElsewhere);
    // Overtaken by a stop, it may have begun the test anew.
    const isOvertaken = !isWanted() || (pressed !== 'start' && !this.test().isRunning);
    if (!answer?.value?.value || isOvertaken) return this.compare();
    this.state.set(answer.value.value);
    this.test.update(change);
    this.isKnown.set(true);
  }

  /** Now only the machine can tell what has become of the test. */
  private async compare(): Promise<void> {
    this.isKnown.set(false);
    const isCurrent = this.asked.next();
    const read = await this.page.send(() => this.inquire());
    if (!read || !isCurrent()) return;
    this.test.update((test) => asReported(test, read.value));
    this.isKnown.set(true);
  }

  private refusesVisitor(): boolean {
    return this.page.refusesVisitor('提示', '游客无权操控系统');
  }
}
