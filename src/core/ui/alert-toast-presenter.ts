import { Injectable, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { common } from '../i18n/common';
import { textsOf } from '../i18n/language';

/** How pages tell the user something. All texts are shown as text; a line break breaks the line. */
@Injectable({ providedIn: 'root' })
export class AlertToastPresenter {
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastController);

  private readonly notices = new Set<string>();

  /** A notice with one button; done as soon as it is on screen. A second tap brings no second one. */
  async mention(header: string, message: string): Promise<void> {
    const notice = `${header}\n${message}`;
    if (this.notices.has(notice)) return;
    this.notices.add(notice);
    const alert = await this.alerts.create({ header, message, buttons: [textsOf(common).OK] });
    void alert.onDidDismiss().then(() => this.notices.delete(notice));
    await alert.present();
  }

  /**
   * A question; false for Cancel and for a dialog closed in any other way. It closes by itself when the
   * matter that it is about ends.
   */
  async OkCancel(header: string, message: string, matter?: AbortSignal): Promise<boolean> {
    return !!(await this.ask({ header, message }, matter));
  }

  /** Asks for one line of text; undefined where a question would be answered with no. */
  async prompt(header: string, matter?: AbortSignal): Promise<string | undefined> {
    const attributes = { 'aria-label': header };
    const inputs = [{ type: 'text' as const, name: 'text', attributes }];
    const answer = await this.ask<{ values: { text: string } }>({ header, inputs }, matter);
    return answer?.data?.values.text;
  }

  private async ask<T>(
    question: Parameters<AlertController['create']>[0],
    matter?: AbortSignal,
  ): Promise<{ data?: T } | undefined> {
    const { OK, cancel } = textsOf(common);
    const alert = await this.alerts.create({
      ...question,
      buttons: [
        { text: cancel, role: 'cancel', cssClass: 'secondary' },
        { text: OK, role: 'ok' },
      ],
    });
    if (matter?.aborted) return undefined;
    const close = () => void alert.dismiss();
    matter?.addEventListener('abort', close);
    await alert.present();
    // It could not be closed before it had opened.
    if (matter?.aborted) close();
    const answer = await alert.onDidDismiss<T>();
    matter?.removeEventListener('abort', close);
    return answer.role === 'ok' && !matter?.aborted ? answer : undefined;
  }

  toast(text: unknown): Promise<void> {
    return this.toastWithSeconds(text, 5000);
  }

  async toastWithSeconds(text: unknown, milliseconds: number): Promise<void> {
    const toast = await this.toasts.create({
      message: failureText(text),
      duration: milliseconds,
      positionAnchor: footer(),
      buttons: [{ text: '关闭', role: 'cancel' }],
    });
    await toast.present();
  }
}

/** A page's main buttons stand there: a toast above them leaves them within reach. */
function footer(): HTMLElement | undefined {
  return [...document.querySelectorAll('ion-footer')].find(({ offsetHeight }) => offsetHeight > 0);
}

/** What was caught, in words: transport and services reject with texts, the platform with errors. */
export function failureText(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure ?? '');
}
