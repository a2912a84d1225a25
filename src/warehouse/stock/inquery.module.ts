/*
 * Shows the stock page at whatever path a parent route loads it under.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { InqueryPage } from './inquery.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: InqueryPage }])] })
export class InqueryPageModule {}
