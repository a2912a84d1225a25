/*
 * Maps the empty child path to ManualOperationPage, below whichever route loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ManualOperationPage } from './manual-operation.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ManualOperationPage }])] })
export class ManualOperationPageModule {}
