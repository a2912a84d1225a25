import { ApplicationConfig, provideZonelessChangeDetection } from '@angular/core';
import { RouteReuseStrategy, provideRouter, withHashLocation } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { BrowserCredentialStore, CredentialStore } from '@core/session/credential-store';
import { changeCheck } from './change-check';
import { provideIonic } from './ionic';
import { closePickersWithPage } from './pickers';
import { routes } from './routes';

export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    provideIonic(),
    provideRouter(routes, withHashLocation()),
    closePickersWithPage(),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: CredentialStore, useClass: BrowserCredentialStore },
    changeCheck,
  ],
};
