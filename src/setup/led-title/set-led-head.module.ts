/*
 * Routes the empty child path to the page that sets an LED title.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SetLedHeadPage } from './set-led-head.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SetLedHeadPage }])] })
export class SetLedHeadPageModule {}
