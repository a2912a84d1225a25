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
    const { OK, cancel } = textsOf(common);
    const alert = await this.alerts.create({
      header,
      message,
      buttons: [
        { text: cancel, role: 'cancel', cssClass: 'secondary' },
        { text: OK, role: 'ok' },
      ],
    });
    if (matter?.aborted) return false;
    const close = () => void alert.dismiss();
    matter?.addEventListener('abort', close);
    await alert.present();
    // It could not be closed before it had opened.
    if (matter?.aborted) close();
    const { role } = await alert.onDidDismiss();
    matter?.removeEventListener('abort', close);
    return role === 'ok' && !matter?.aborted;
  }

  /** Asks for one line of text; undefined for Cancel and for a dialog closed in any other way. */
  async prompt(header: string): Promise<string | undefined> {
    const { OK, cancel } = textsOf(common);
    const alert = await this.alerts.create({
      header,
      inputs: [{ type: 'text', name: 'text', attributes: { 'aria-label': header } }],
      buttons: [
        { text: cancel, role: 'cancel', cssClass: 'secondary' },
        { text: OK, role: 'ok' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values: { text: string } }>();
    return role === 'ok' ? data?.values.text : undefined;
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
