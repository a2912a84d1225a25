/*
 * Routes the child pages of the fill light settings: the empty path opens the menu, which is
 * bundled here, and the others load their standalone page on the first visit. The paths must match
 * those that the menu appends to 'feed-light-config/'.
 */
import { NgModule } from '@angular/core';
import { RouterModule, Routes } from '@angular/router';
import { FeedLightConfigPage } from './feed-light-config.page';

const routes: Routes = [
  { path: '', component: FeedLightConfigPage },
  {
    path: 'nt-sunrise',
    loadComponent: () => import('./nt-sunrise.page').then((m) => m.NtSunrisePage),
  },
  { path: 'nt-daily', loadComponent: () => import('./nt-daily.page').then((m) => m.NtDailyPage) },
  {
    path: 'nt-sunset',
    loadComponent: () => import('./nt-sunset.page').then((m) => m.NtSunsetPage),
  },
  {
    path: 'light-period',
    loadComponent: () => import('./light-period.page').then((m) => m.LightPeriodPage),
  },
  {
    path: 'light-setup-gps',
    loadComponent: () => import('./light-setup-gps.page').then((m) => m.LightSetupGPSPage),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class FeedLightConfigPageModule {}
