/*
 * Mounts the monthly report page at the empty path, so the address comes from whichever route
 * loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { MonthReportPage } from './month-report.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: MonthReportPage }])] })
export class MonthReportPageModule {}
