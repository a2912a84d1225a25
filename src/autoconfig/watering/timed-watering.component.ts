/*
 * Lets a user look up, add, postpone, copy and clear the times at which a valve waters on a day. A
 * lookup takes valve and day from the form and puts the controller's answer into the list. Adding
 * sends the form, while the other changes send the selected row. Unless a change is refused, the
 * same valve and day are looked up again afterwards, so the list follows the controller and not
 * what was sent. Lookups and changes all pass through one exchange, which lets a single one run at
 * a time.
 */
import { Component, computed, inject } from '@angular/core';
import { Refusal, changeFailureText, failureText } from '@core/failure';
import { Device } from '@core/device';
import { textsOf } from '@core/i18n/language';
import {
  WaterJobOperation,
  WaterJobQueryService,
  WaterJobReply,
  WaterJobUpdateService,
} from '@core/services/configuration-commands';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { ScrollToDirective } from '@core/ui/scroll-to.directive';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { ConfigPage } from '../config-page';
import { NO_JOB, TimedJob, copyFault, dayCode, jobFault, jobText, noJobText } from './timed-jobs';
import { watering } from './waterjob-config.texts';
import { wateringValves } from './watering-valves';

const NO_COPY = { cycle: '', copies: '' };

/** Jobs that open a valve on one day. The controller keeps them and learns of each change at once. */
@Component({
  selector: 'app-timed-watering',
  imports: [
    InputFieldComponent,
    RadioChoiceComponent,
    RuleActionsComponent,
    RuleListComponent,
    ScrollToDirective,
    TimeFieldComponent,
  ],
  templateUrl: './timed-watering.component.html',
  styleUrls: ['../../core/ui/cards.scss', './watering.scss'],
  providers: [WaterJobQueryService, WaterJobUpdateService],
})
export class TimedWateringComponent {
  private readonly page = inject(ConfigPage);
  private readonly queries = inject(WaterJobQueryService);
  private readonly updates = inject(WaterJobUpdateService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(watering);
  /**
   * The value has two digits, as in a job: relay 3 becomes '03', and listedValve finds its name by
   * that text. Relays that are no valves stay in the choice, but disabled.
   */
  protected readonly valves = computed(() =>
    wateringValves(this.page.relayNames()).map(({ number, name, isValve }) => ({
      value: String(number).padStart(2, '0'),
      text: name,
      disabled: !isValve,
    })),
  );

  private readonly typed = new EntryForm(() => NO_JOB, {
    choices: ['valve', 'day', 'start', 'end'],
  });
  protected readonly form = this.typed.fields;
  protected readonly copying = this.page.perDevice(() => NO_COPY);
  private readonly jobs = this.page.perDevice<readonly TimedJob[]>(() => []);
  /**
   * Index into jobs, or undefined for none. Row 0 is a valid selection, so compare with undefined
   * instead of testing for truth.
   */
  protected readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  protected readonly rows = computed(() =>
    this.jobs().map(({ day, start, end }, entry) => ({
      entry,
      columns: [String(entry + 1), dayCode(day), start, end],
    })),
  );
  /** The form may show another one by now: the buttons work on what is listed. */
  protected readonly listedValve = computed(
    () => this.valves().find(({ value }) => value === this.jobs()[0]?.valve)?.text,
  );
  /** The page waits meanwhile: what is on screen belongs to the exchange. */
  readonly isBusy = this.page.perDevice(() => false);

  protected readonly editing = [
    { text: this.uis.find, run: () => void this.query() },
    { text: this.uis.add, run: () => void this.addTime() },
    { text: this.uis.delete, run: () => void this.deleteTime(), isDanger: true },
  ];
  protected readonly moving = [
    { text: this.uis.delayOneDay, run: () => void this.delayOneDay(), isMain: false },
    { text: this.uis.backClean, run: () => void this.backClean(), isDanger: true },
    { text: this.uis.backCopy, run: () => void this.backCopy() },
  ];

  protected change(part: Partial<TimedJob>): void {
    this.typed.change(part);
  }

  protected changeCopying(part: Partial<typeof NO_COPY>): void {
    this.copying.update((copying) => ({ ...copying, ...part }));
  }

  protected itemClick(entry: number): void {
    this.selected.set(entry);
    this.typed.open(this.jobs()[entry] ?? NO_JOB);
  }

  private async query(): Promise<void> {
    // Read once before waiting, so that the answer is joined with the valve and day that were
    // asked for.
    const asked = this.form();
    if (!asked.valve || !asked.day) return this.say('请选择浇水设备和浇水日期');
    const found = await this.lookUp(asked);
    // Undefined after a failure, which the exchange has told already, or while another exchange
    // runs. List and form stay as they are.
    if (!found) return;
    // A reply with days has no job for the asked day. The list keeps what an earlier lookup found,
    // so its first row is selected if there is one.
    if ('days' in found) {
      this.typed.markSaved();
      this.selected.set(this.jobs().length > 0 ? 0 : undefined);
      return this.say(noJobText(asked, found.days));
    }
    this.typed.openSilently(this.show(asked, found) ?? asked);
    this.say('查找成功！！');
  }

  private async addTime(): Promise<void> {
    const job = this.form();
    // Checked against the listed jobs before anything is sent: with 08:00 to 09:00 listed for a
    // valve, 08:30 to 09:30 for the same valve stops here.
    const fault = jobFault(job, this.jobs());
    if (fault !== undefined) return this.say(fault);
    await this.update('add', job, '添加浇水任务成功！');
  }

  private async deleteTime(): Promise<void> {
    const job = this.selectedJob();
    if (!job) return this.say('请选择需要删除的数据行');
    await this.update('delete', job, '删除浇水任务成功！');
  }

  private async delayOneDay(): Promise<void> {
    const job = this.selectedJob();
    if (!job) return this.say('请选择需要顺延的数据行');
    // The list is read again for the old day, not the next one, so the success text tells the user
    // where to search.
    await this.update('postpone', job, '顺延一天任务成功 可查找下一天!');
  }

  private async backCopy(): Promise<void> {
    const job = this.selectedJob();
    if (!job) return this.say('请选择向后拷贝数据行');
    const { cycle, copies } = this.copying();
    const fault = copyFault(cycle, copies);
    if (fault !== undefined) return this.say(fault);
    // Turned into numbers and back, so that the command and the message carry the plain form:
    // '07', if copyFault lets it pass, would become '7'.
    const [days, times] = [String(Number(cycle)), String(Number(copies))];
    const success = `向后拷贝周期${days}天拷贝${times}次成功！ 可查找结果`;
    // The fields are emptied after success alone. After a failure the entries remain for another
    // try.
    if (await this.update('copy', job, success, days, times)) this.copying.set(NO_COPY);
  }

  private async backClean(): Promise<void> {
    const job = this.selectedJob();
    if (!job) return this.say('请选择向后清除数据行');
    await this.update('clearLater', job, '向后清空任务成功！');
  }

  private selectedJob(): TimedJob | undefined {
    // Without a selection the index is -1, which no row has, so the result is undefined just as
    // for an index past the end.
    return this.jobs()[this.selected() ?? -1];
  }

  /** The list holds what the controller has on that day, and gives it. */
  private show(asked: TimedJob, found: WaterJobReply | undefined): TimedJob | undefined {
    // Both a reply with days and a missing reply give no job, and so an empty list.
    const job = found && 'job' in found ? jobOf(asked, found) : undefined;
    this.jobs.set(job ? [job] : []);
    // Gives 0, the only row, when there is a job and undefined when there is none.
    this.selected.set(job && 0);
    return job;
  }

  /** True when the controller has done it. The form stays after an addition, for the next one. */
  private async update(
    operation: WaterJobOperation,
    job: TimedJob,
    success: string,
    cycle?: string,
    copies?: string,
  ): Promise<boolean> {
    let isRefused = false;
    const text = jobText(operation, job);
    const done = await this.exchange(
      async (device) => {
        const { valve, day } = job;
        await this.updates.update(device, valve, dayCode(day), text, operation, cycle, copies);
        // Tells a finished change from a failed exchange, which gives undefined.
        return true;
      },
      (failure) => {
        // A refusal settles that nothing was changed, so the lookup is left out. Any other failure
        // leaves that open, and the controller is asked again.
        isRefused = failure instanceof Refusal;
        this.sayFailed(changeFailureText(failure));
      },
    );
    // Done or not: after a lost answer nobody knows.
    let told = success;
    const found = isRefused
      ? undefined
      : await this.lookUp(job, () => (told += `\n${this.uis.listNotRead}`));
    // If the change was done but the lookup failed, the list is emptied, as its old rows may no
    // longer hold. If both failed, the old rows stay.
    if (found || done) this.show(job, found);
    if (!done) return false;
    this.typed.openSilently(operation === 'add' ? this.form() : NO_JOB);
    this.say(told);
    return true;
  }

  private lookUp(
    { valve, day }: TimedJob,
    failed?: (failure: unknown) => void,
  ): Promise<WaterJobReply | undefined> {
    return this.exchange((device) => this.queries.query(device, valve, dayCode(day)), failed);
  }

  /** One at a time: the page waits for the answer, and says when there is none. */
  private async exchange<T>(
    ask: (device: Device) => Promise<T>,
    failed: (failure: unknown) => void = (failure) => this.sayFailed(failureText(failure)),
  ): Promise<T | undefined> {
    // A call during another exchange ends here without calling `failed`, so nothing is told to the
    // user.
    if (this.isBusy()) return undefined;
    this.isBusy.set(true);
    const answer = await this.page.send(ask, (_, failure) => failed(failure));
    // Cleared before the caller goes on, as update starts its lookup right after its change and
    // would otherwise be turned away by the check above.
    this.isBusy.set(false);
    return answer?.value;
  }

  private sayFailed(why: string): void {
    this.say(`后台出错，请稍后再试！\n${why}`);
  }

  private say(text: string): void {
    void this.message.mention('提示', text);
  }
}

function jobOf(asked: TimedJob, { job }: Extract<WaterJobReply, { job: unknown }>): TimedJob {
  // Keeps hours and minutes: '08:00:00' would become '08:00'. Valve and day come from the
  // question, not from the reply.
  return { ...asked, start: job.start.slice(0, 5), end: job.end.slice(0, 5) };
}
