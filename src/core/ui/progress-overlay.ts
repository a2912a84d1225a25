import { Injectable, inject } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Covers the page while work runs that must not be disturbed; always gone when the work has ended. */
@Injectable({ providedIn: 'root' })
export class ProgressOverlay {
  private readonly loading = inject(LoadingController);

  /** The work may change the text as it goes from step to step. */
  async during<T>(text: string, work: (show: (text: string) => void) => Promise<T>): Promise<T> {
    const overlay = await this.loading.create({ message: text });
    await overlay.present();
    try {
      return await work((next) => (overlay.message = next));
    } finally {
      await overlay.dismiss();
    }
  }
}
