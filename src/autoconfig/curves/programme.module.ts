/*
 * Makes ProgrammePage the page at the empty path of its own child route.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ProgrammePage } from './programme.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ProgrammePage }])] })
export class ProgrammePageModule {}
