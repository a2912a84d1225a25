/*
 * Gives the parent route three child paths: the bare path shows the blank page, `top` and `left`
 * those with a header.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LeftPage, ShowPage, TopPage } from './empty.pages';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: ShowPage },
      { path: 'top', component: TopPage },
      { path: 'left', component: LeftPage },
    ]),
  ],
})
export class ShowPageModule {}
