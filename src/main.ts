import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { rescaleRootFont } from './app/root-font';

setTimeout(rescaleRootFont);

bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
