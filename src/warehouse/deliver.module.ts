/*
 * Shows DeliverPage at the empty child path of the route using this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DeliverPage } from './deliver.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DeliverPage }])] })
export class DeliverPageModule {}
