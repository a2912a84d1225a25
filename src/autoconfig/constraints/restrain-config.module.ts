/*
 * Shows the constraint page at the empty path of the route that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RestrainConfigPage } from './restrain-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RestrainConfigPage }])] })
export class RestrainConfigPageModule {}
