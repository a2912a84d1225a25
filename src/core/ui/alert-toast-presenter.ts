import { Injectable, inject } from '@angular/core';
import type { AlertButton, AlertOptions } from '@ionic/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { failureText } from '../failure';
import { Winner } from '../codec/merge';
import { common } from '../i18n/common';
import { TextSection, textsOf } from '../i18n/language';
import { tellInPassing } from './notices';

const texts = {
  changedElsewhere: ['已被他人修改', 'Changed by somebody else'],
  changedByYou: ['您之前的保存刚刚到达', 'What you saved before has just arrived'],
  notHere: ['它不在本页面的内容里。', 'What this page holds was made without it.'],
  left: [
    '需要您确认时已离开页面，没有保存',
    'It needed your answer when you had left the page: nothing is saved',
  ],
  takeTheirs: ['采用设备上的，放弃我的修改', 'Take what is there, lose my changes'],
  sendMine: ['保存我的修改', 'Save mine'],
  cancel: ['取消', 'Cancel'],
  notSubmitted: ['有修改尚未提交', 'Some changes are not submitted'],
  askLeaving: [
    '离开之前要提交这些修改吗？设备还没有收到它们。',
    'Submit them before you leave? The device does not have them yet.',
  ],
  submit: ['提交并离开', 'Submit and leave'],
  drop: ['放弃修改并离开', 'Drop them and leave'],
  stay: ['留在本页', 'Stay'],
} as const satisfies TextSection;

/**
 * The dialogs and toasts of all pages. Texts are shown as plain text, never as HTML; a line break breaks the
 * line.
 */
@Injectable({ providedIn: 'root' })
export class AlertToastPresenter {
  private readonly alerts = inject(AlertController);

  private readonly notices = new Set<string>();

  /**
   * Shows a notice with one button, and resolves as soon as the notice is on screen. A notice that is still
   * open is not opened twice.
   */
  async mention(header: string, message: string): Promise<void> {
    const notice = `${header}\n${message}`;
    if (this.notices.has(notice)) return;
    this.notices.add(notice);
    const alert = await this.alerts.create({ header, message, buttons: [textsOf(common).OK] });
    void alert.onDidDismiss().then(() => this.notices.delete(notice));
    await alert.present();
  }

  /**
   * Asks a question. Resolves to true for OK, and to false for Cancel or a dialog closed in any other way. The
   * dialog closes by itself when `matter`, what the question is about, ends.
   */
  async OkCancel(header: string, message: string, matter?: AbortSignal): Promise<boolean> {
    return !!(await this.ask({ header, message }, matter));
  }

  /** Asks for one line of text. Resolves to undefined when the dialog is cancelled or closed. */
  async prompt(header: string, matter?: AbortSignal): Promise<string | undefined> {
    const attributes = { 'aria-label': header };
    const inputs = [{ type: 'text' as const, name: 'text', attributes }];
    const answer = await this.ask<{ values: { text: string } }>({ header, inputs }, matter);
    return answer?.data?.values.text;
  }

  /** Lets the user pick one of several values. Resolves to undefined when the dialog is cancelled or closed. */
  async pick<T extends string>(
    header: string,
    choices: readonly { value: T; text: string }[],
    chosen: string,
    matter?: AbortSignal,
  ): Promise<T | undefined> {
    const inputs = choices.map(({ value, text }) => ({
      type: 'radio' as const,
      label: text,
      value,
      checked: value === chosen,
    }));
    const answer = await this.ask<{ values?: T }>({ header, inputs }, matter);
    return answer?.data?.values;
  }

  /**
   * Asks whose version to keep when a file that is being saved has changed since it was read. `event` says what
   * somebody else has changed; with `isOwn` the change is an earlier save of the user's own. Resolves to
   * undefined when the user cancels: then nothing is saved.
   */
  async askWhoseStays(
    event: string,
    matter?: AbortSignal,
    isOwn = false,
  ): Promise<Winner | undefined> {
    const { takeTheirs, sendMine, cancel, ...uis } = textsOf(texts);
    const question = isOwn
      ? { header: uis.changedByYou, message: uis.notHere }
      : { header: uis.changedElsewhere, message: event };
    const answer = await this.ask(question, matter, [
      { text: takeTheirs, role: 'theirs' },
      { text: sendMine, role: 'mine' },
      { text: cancel, role: 'cancel', cssClass: 'secondary' },
    ]);
    return answer?.role as Winner | undefined;
  }

  /**
   * Asks what to do with changes that were not submitted when their page is being left. Resolves to undefined
   * when the user stays.
   */
  async askBeforeLeaving(matter?: AbortSignal): Promise<'submit' | 'drop' | undefined> {
    const { notSubmitted, askLeaving, submit, drop, stay } = textsOf(texts);
    const answer = await this.ask({ header: notSubmitted, message: askLeaving }, matter, [
      { text: submit, role: 'submit' },
      { text: drop, role: 'drop' },
      { text: stay, role: 'cancel', cssClass: 'secondary' },
    ]);
    return answer?.role as 'submit' | 'drop' | undefined;
  }

  private async ask<T>(
    question: AlertOptions,
    matter?: AbortSignal,
    buttons: AlertButton[] = [
      { text: textsOf(common).cancel, role: 'cancel', cssClass: 'secondary' },
      { text: textsOf(common).OK, role: 'ok' },
    ],
  ): Promise<{ role?: string; data?: T } | undefined> {
    const alert = await this.alerts.create({ ...question, buttons });
    if (matter?.aborted) return undefined;
    // In a long list the chosen line may be out of sight.
    const showChosen = () =>
      alert.querySelector('[role=radio][aria-checked=true]')?.scrollIntoView({ block: 'nearest' });
    alert.addEventListener('ionAlertWillPresent', () => requestAnimationFrame(showChosen));
    const close = () => void alert.dismiss();
    matter?.addEventListener('abort', close);
    await alert.present();
    // A matter that ended while the dialog was opening could not close it yet.
    if (matter?.aborted) close();
    // The next tap may reach the page while the dialog still fades, and must find there what was picked or
    // typed.
    const answer = await (question.inputs ? alert.onWillDismiss<T>() : alert.onDidDismiss<T>());
    matter?.removeEventListener('abort', close);
    const isChosen = buttons.some(({ role }) => role !== 'cancel' && role === answer.role);
    return isChosen && !matter?.aborted ? answer : undefined;
  }

  toast(text: unknown): Promise<void> {
    return this.toastWithSeconds(text, 5000);
  }

  async toastWithSeconds(text: unknown, milliseconds: number): Promise<void> {
    tellInPassing(failureText(text), milliseconds);
  }
}

/**
 * The questions that a change may ask the user while it is being saved. When the page is left there is nobody
 * to answer: the question then throws, so that the change fails and the user is told.
 */
export class Questions {
  constructor(
    private readonly message: AlertToastPresenter,
    private readonly visit: AbortSignal,
  ) {}

  ask(header: string, text: string): Promise<boolean> {
    return this.answered(this.message.OkCancel(header, text, this.visit));
  }

  /** See `AlertToastPresenter`. */
  askWhoseStays(event: string, isOwn = false): Promise<Winner | undefined> {
    return this.answered(this.message.askWhoseStays(event, this.visit, isOwn));
  }

  private async answered<T>(answer: Promise<T>): Promise<T> {
    const given = await answer;
    if (this.visit.aborted) throw new Error(textsOf(texts).left);
    return given;
  }
}
