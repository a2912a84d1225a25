/*
 * Routes the empty child path to the page that takes relays out of automatic control.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DisableSwitcherPage } from './disable-switcher.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DisableSwitcherPage }])] })
export class DisableSwitcherPageModule {}
