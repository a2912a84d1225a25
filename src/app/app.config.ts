import { ApplicationConfig, inject, provideZonelessChangeDetection } from '@angular/core';
import {
  RedirectCommand,
  RouteReuseStrategy,
  Router,
  provideRouter,
  withHashLocation,
  withNavigationErrorHandler,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { BrowserCredentialStore, CredentialStore } from '@core/session/credential-store';
import { changeCheck } from './change-check';
import { provideIonic } from './ionic';
import { routes } from './routes';

/** An address that leads nowhere opens the sign-in page, unless there is a page to stay on. */
function openSignIn(): RedirectCommand | undefined {
  const router = inject(Router);
  return router.navigated ? undefined : new RedirectCommand(router.parseUrl('/login'));
}

export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    provideIonic(),
    provideRouter(routes, withHashLocation(), withNavigationErrorHandler(openSignIn)),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: CredentialStore, useClass: BrowserCredentialStore },
    changeCheck,
  ],
};
