/*
 * Routes the configuration area: the empty path shows the blank ConfigPage, while the code of
 * `slf-config` is loaded when first visited.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ConfigPage } from './empty.pages';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: ConfigPage },
      {
        path: 'slf-config',
        loadComponent: () => import('./slf-config.page').then((m) => m.SlfConfigPage),
      },
    ]),
  ],
})
export class ConfigPageModule {}
