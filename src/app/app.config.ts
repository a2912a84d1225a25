/*
 * Gathers the providers that the application starts with: change detection without Zone.js, the
 * router with its preloading, and the app's own start-up helpers. Code that injects
 * `CredentialStore` receives the browser's implementation from here.
 */
import { ApplicationConfig, provideZonelessChangeDetection } from '@angular/core';
import {
  RouteReuseStrategy,
  provideRouter,
  withHashLocation,
  withPreloading,
  withRouterConfig,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { BrowserCredentialStore, CredentialStore } from '@core/session/credential-store';
import { changeCheck } from './change-check';
import { provideIonic } from './ionic';
import { explainMissingPages } from './missing-pages';
import { closePickersWithPage } from './pickers';
import { redrawBeforeNextTap } from './redraw';
import { routes } from './routes';
import { WarmUp } from './warm-up';

/**
 * With the hash location the route stands behind `#`, which browsers do not send, so a reload
 * requests the same document on whatever page it happens.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    redrawBeforeNextTap(),
    provideIonic(),
    provideRouter(
      routes,
      withHashLocation(),
      withPreloading(WarmUp),
      // A page may ask whether to be left. If the user stays, the browser's history is put back as it was.
      withRouterConfig({ canceledNavigationResolution: 'computed' }),
    ),
    closePickersWithPage(),
    explainMissingPages(),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: CredentialStore, useClass: BrowserCredentialStore },
    changeCheck,
  ],
};
