/*
 * Shows the curtain page at the empty path of the route that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AddProgrammePage } from './add-programme.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AddProgrammePage }])] })
export class AddProgrammePageModule {}
