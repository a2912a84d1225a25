import { bootstrapApplication } from '@angular/platform-browser';
import { currentLanguage } from '@core/i18n/language';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { rescaleRootFont } from './app/root-font';

setTimeout(rescaleRootFont);
// Screen readers choose their voice by it.
document.documentElement.lang = currentLanguage();

bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
