import { bootstrapApplication } from '@angular/platform-browser';
import { currentLanguage } from '@core/i18n/language';
import { outerWindow } from '@core/outermost';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { rescaleRootFont } from './app/root-font';

setTimeout(rescaleRootFont);
// Screen readers choose their voice by this attribute.
document.documentElement.lang = currentLanguage();

bootstrapApplication(AppComponent, appConfig)
  .then((app) => {
    // Forms tell of unsaved input when they are destroyed, which removing a frame does not do by itself. A page that
    // the browser keeps for a step back (`persisted`) must stay alive.
    addEventListener('pagehide', ({ persisted }) => {
      if (outerWindow() && !persisted) app.destroy();
    });
  })
  .catch((error) => console.error(error));
