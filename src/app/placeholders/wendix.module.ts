/*
 * Maps the paths below the parent route to pages; `joint/onecontroller` is a sibling of `joint`,
 * so its page replaces the other instead of nesting in it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { JointPage } from './empty.pages';
import { OnecontrollerPage, WendixPage } from './wendix.pages';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: WendixPage },
      { path: 'joint', component: JointPage },
      { path: 'joint/onecontroller', component: OnecontrollerPage },
    ]),
  ],
})
export class WendixPageModule {}
