/*
 * Shows ParameterPage at the empty child path of the route using this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ParameterPage } from './parameter.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ParameterPage }])] })
export class ParameterPageModule {}
