/*
 * Shows the half-automatic page at the empty path below the route that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HalfAutoPage } from './half-auto.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HalfAutoPage }])] })
export class HalfAutoPageModule {}
