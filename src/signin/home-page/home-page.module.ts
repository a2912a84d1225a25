import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { afterSignIn } from '@core/session/after-sign-in';
import { HomePagePage } from './home-page.page';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: '', component: HomePagePage, canActivate: [afterSignIn] }]),
  ],
})
export class HomePagePageModule {}
