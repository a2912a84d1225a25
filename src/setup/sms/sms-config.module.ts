/*
 * Routes the text message settings: the empty path shows the page itself, and the history page is
 * loaded only when visited.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SmsConfigPage } from './sms-config.page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', pathMatch: 'full', component: SmsConfigPage },
      {
        path: 'sms-history',
        loadComponent: () => import('./sms-history.page').then((m) => m.SmsHistoryPage),
      },
    ]),
  ],
})
export class SmsConfigPageModule {}
