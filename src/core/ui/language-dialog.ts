/*
 * Asks for the language in an alert with two radio buttons. Ok hands both the call of
 * `setLanguage` and the page reload to `restart`, which runs them together or, while a device is
 * being changed, not at all.
 */
import { Injectable, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { Language, setLanguage } from '../i18n/language';
import { restart } from './restart';

@Injectable({ providedIn: 'root' })
export class LanguageDialog {
  private readonly alerts = inject(AlertController);

  /** The choice restarts the app, so that every page is built with the new texts. */
  async changeLanguage(): Promise<void> {
    const alert = await this.alerts.create({
      header: 'Please select Language\n请选择语言',
      inputs: [
        { type: 'radio', label: 'English', value: 'en' satisfies Language },
        { type: 'radio', label: '中文', value: 'zh' satisfies Language },
      ],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        {
          text: 'Ok',
          handler: (choice: Language | undefined) =>
            restart(() => {
              // None of the radio buttons is preselected, so Ok may come without a choice:
              // `choice` is then undefined and must not reach `setLanguage`.
              if (choice) setLanguage(choice);
              location.reload();
            }),
        },
      ],
    });
    await alert.present();
  }
}
