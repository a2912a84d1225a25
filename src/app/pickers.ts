import { EnvironmentProviders, inject, provideAppInitializer } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';

type Dialog = HTMLElement & { inputs?: readonly unknown[]; dismiss(): Promise<boolean> };

/**
 * What is to be chosen or typed in a dialog belongs to the page below it, and to its device: the choice
 * closes when either changes. Notices stay until they have been read.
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
