/*
 * Routes the empty child path to the page for light control indoors.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LightConfigPage } from './light-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: LightConfigPage }])] })
export class LightConfigPageModule {}
