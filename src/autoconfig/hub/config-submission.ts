/*
 * Takes the store's configuration through one submission: check, compare with the controller, ask
 * if they differ, send, and note the outcome. `run` freezes the content in a `Submitted` before
 * the first wait, and later steps work on that, not on what the store holds by then. A refusal on
 * the way is thrown as `NotSubmitted`, which carries its own title to the failure callback. The
 * reading flag of the edition's policy is kept in step, so that an uncertain outcome leads to a
 * new reading at the next opening.
 */
import { Injectable, inject } from '@angular/core';
import { CutReply, changeFailureText, failureText, isAnswerLost } from '@core/failure';
import { Device } from '@core/device';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { noteSent, wasSent } from '@core/save-onto';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { sendable } from '../file-size';
import { ConfigDraft } from '../store/config-draft';
import { ConfigStore, Submitted } from '../store/config-store';
import { auto_config } from './auto-config.texts';
import { ConfigTransfer, DamagedConfig } from './config-transfer';
import { HUB_POLICIES } from './hub-policy';

/** Under this name the app remembers which configuration it has sent last. */
const CONFIGURATION = 'configuration';

/**
 * Carries a title beside the message; other failures are shown under the general one.
 */
class NotSubmitted extends Error {
  constructor(
    readonly title: string,
    why: string,
  ) {
    super(why);
  }
}

/**
 * Writes the whole configuration to the controller, and over nobody else's changes unasked. What was submitted
 * goes there also when the hub is left, or shows another zone.
 */
@Injectable()
export class ConfigSubmission {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(DevicePage);
  private readonly transfer = inject(ConfigTransfer);
  private readonly message = inject(AlertToastPresenter);
  private readonly policy = HUB_POLICIES[this.store.edition];
  private readonly uis = textsOf(auto_config);

  /** True when the controller has taken it; otherwise the user is told why not. */
  async run(): Promise<boolean> {
    // Checked before `submit()` is called, so a refusal here leaves no `Submitted` behind that
    // would have to be ended.
    const device = this.page.device();
    if (!this.maySubmit(device)) return false;
    const submitted = this.store.submit();
    const sent = await this.transfer.submit(device, (show) =>
      this.page.submit(
        async (zone, questions) => {
          try {
            const there = await this.compare(zone, submitted, questions);
            // An object without a version still counts as leave to send; only undefined stops
            // here, and then `run` gives false without a message of its own.
            return there && (await this.send(zone, submitted, show, there.version));
          } finally {
            // Runs after success, refusal and failure alike.
            submitted.end();
          }
        },
        (why, failure) => {
          const title = failure instanceof NotSubmitted ? failure.title : '提示';
          void this.message.mention(title, why);
        },
      ),
    );
    if (sent?.value) void this.message.mention(...sent.value);
    return !!sent?.value;
  }

  private maySubmit(device: Device): boolean {
    const isRead = this.store.isOf(device) && this.store.isLoaded();
    if (this.transfer.isRunning()) void this.message.toast('配置装载中，请稍候再提交');
    else if (!isRead) void this.message.toast('尚未读取到设备的配置，不能提交，请重新装入配置');
    else {
      // Comes last, because the policy can judge only a configuration that has been read.
      const fault = this.policy.findFault(this.store);
      if (fault) void this.message.mention(fault.title, fault.text);
      return !fault;
    }
    return false;
  }

  /** The version that the device has now; undefined when nothing is to be sent. */
  private async compare(
    device: Device,
    submitted: Submitted,
    questions: Questions,
  ): Promise<{ version?: string | undefined } | undefined> {
    let text: string;
    try {
      text = await this.transfer.fetch(device);
    } catch (failure) {
      const why = failureText(failure);
      // Without a readable answer nobody can tell whose changes would be lost, so this ends the
      // submission. Only a file that came and proved damaged may be replaced, after a question.
      if (!(failure instanceof DamagedConfig)) {
        throw new NotSubmitted('提示', this.uis.notCompared + why);
      }
      const question = `${why}\n${this.uis.replaceDamaged}`;
      // With `{}` the next version is counted from the submitted one alone.
      return (await questions.ask(this.uis.damaged, question)) ? {} : undefined;
    }
    const version = this.store.parse(text).get('version');
    if (submitted.isUpToDate(text)) return { version };
    // Each pass replaces the first "#" still left: the first gets the submitted version, the
    // second the device's, and "-" stands for a missing one.
    const event = [submitted.version, version].reduce<string>(
      (all, one) => all.replace('#', one ?? '-'),
      this.uis.changed,
    );
    const isOwn = wasSent(device, CONFIGURATION, this.store.markOf(text));
    const whose = await questions.askWhoseStays(event, isOwn);
    // The controller's text replaces what the store holds, and nothing is sent.
    if (whose === 'theirs') this.take(text);
    return whose === 'mine' ? { version } : undefined;
  }

  private take(text: string): void {
    try {
      this.store.load(text);
      void this.message.toast(this.uis.taken);
    } catch (failure) {
      void this.message.mention('配置格式错误', failureText(failure));
    }
  }

  /** Gives what the user is told of it. */
  private async send(
    device: Device,
    submitted: Submitted,
    show: (step: string) => void,
    versionThere?: string,
  ): Promise<[header: string, text: string]> {
    // Used twice, for the text that is sent and again in `noteTaken`, with the same version of the
    // device both times: 3 here and 8 there gives 9.
    const complete = (draft: ConfigDraft) => {
      this.policy.complete(draft, versionThere);
      // Anything but "1", a missing value included, goes out as "0".
      draft.set('weatherlight', draft.get('weatherlight') === '1' ? '1' : '0');
    };
    let text: string;
    let file: string;
    try {
      // A version that cannot be raised or a value still to be filled in throws here, before
      // anything has gone to the device.
      text = submitted.text(complete);
      file = sendable(this.policy.seal(text));
      submitted.noteSent(text);
    } catch (failure) {
      throw new NotSubmitted('配置格式错误', failureText(failure));
    }
    // Noted before the upload, so that a later comparison can recognise the file as the user's own
    // even if the answer never comes.
    noteSent(device, CONFIGURATION, this.store.markOf(text));
    try {
      const answer = await this.transfer.upload(device, file, show);
      if (answer === '') throw new CutReply();
      if (answer !== 'Sok') throw new NotSubmitted('失败', answer);
    } catch (failure) {
      // The controller has answered and refused, so there is nothing to look up and the flag stays
      // as it was.
      if (failure instanceof NotSubmitted) throw failure;
      // Raised before the lookup; `keepSent` sets it anew if the text turns out to have arrived.
      this.policy.setNeedsReading(device, true);
      // Whether it has arrived is to be seen on the device.
      const there = isAnswerLost(failure)
        ? await this.transfer.fetch(device).catch(() => undefined)
        : undefined;
      const failed = '更新失败';
      if (there === undefined) throw new NotSubmitted('提示', changeFailureText(failure, failed));
      // Compared with `text`, not with the sealed `file`, since `fetch` has opened the reply
      // already. Equal texts mean that only the answer was lost, and the submission goes on as a
      // success.
      if (this.store.parse(there).toText() !== text) {
        throw new NotSubmitted('提示', failed + failureText(failure));
      }
    }
    return this.keepSent(device, submitted, text, complete);
  }

  private keepSent(
    device: Device,
    submitted: Submitted,
    text: string,
    complete: (draft: ConfigDraft) => void,
  ): [header: string, text: string] {
    const isHeld = this.store.isOf(device) && this.store.isLoaded();
    // If the store has moved to another zone meanwhile, the device's configuration has to be read
    // when it is opened again.
    this.policy.setNeedsReading(device, !isHeld);
    try {
      submitted.noteTaken(text, complete);
      return ['提示', '更新成功!'];
    } catch (failure) {
      // The device has the new file by now, so this is returned as an outcome and not thrown:
      // `run` still gives true.
      this.policy.setNeedsReading(device, true);
      const why = failureText(failure);
      const told = `设备端更新成功，但本地 JSON 缓存保存失败；下次进入将重新读取设备配置：${why}`;
      return ['设备已更新', told];
    }
  }
}
