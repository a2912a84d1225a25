import { EnvironmentProviders, inject, provideAppInitializer } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';

type Dialog = HTMLElement & { inputs?: readonly unknown[]; dismiss(): Promise<boolean> };

/**
 * Closes dialogs in which something is chosen or typed when another page or device is opened, since the choice belongs
 * to the page below. Notices stay until they have been read.
 */
export function closePickersWithPage(): EnvironmentProviders {
  return provideAppInitializer(() => {
    inject(Router).events.subscribe((event) => {
      if (!(event instanceof NavigationStart)) return;
      for (const dialog of document.querySelectorAll<Dialog>('ion-alert, ion-action-sheet')) {
        if (dialog.inputs?.length !== 0) void dialog.dismiss();
      }
    });
  });
}
