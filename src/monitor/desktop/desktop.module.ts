/*
 * Routes the module's empty path to the dashboard page, which opens only if the `afterSignIn`
 * guard allows it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { afterSignIn } from '@core/session/after-sign-in';
import { DesktopPage } from './desktop.page';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: '', component: DesktopPage, canActivate: [afterSignIn] }]),
  ],
})
export class DesktopPageModule {}
