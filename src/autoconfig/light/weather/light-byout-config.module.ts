/*
 * Routes the empty child path to the page for light control by weather station.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LightByoutConfigPage } from './light-byout-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: LightByoutConfigPage }])] })
export class LightByoutConfigPageModule {}
