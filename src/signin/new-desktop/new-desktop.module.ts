import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { afterSignIn } from '@core/session/after-sign-in';
import { NewDesktopPage } from './new-desktop.page';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: '', component: NewDesktopPage, canActivate: [afterSignIn] }]),
  ],
})
export class NewDesktopPageModule {}
