import { DestroyableInjector, Injector } from '@angular/core';
import { pageProviders } from '@core/testing/page';
import { ConfigPage } from '../../config-page';
import { ConfigStore } from '../config-store';

/**
 * For the logic of a configuration page: provides a `ConfigPage` over the store. `said` notes what the user
 * is told; every question is answered with yes.
 */
export function pageInjector(store: ConfigStore, said: string[] = []): DestroyableInjector {
  return Injector.create({
    providers: [
      pageProviders(said),
      { provide: ConfigStore, useValue: store },
      { provide: ConfigPage, useFactory: () => new ConfigPage() },
    ],
  });
}
