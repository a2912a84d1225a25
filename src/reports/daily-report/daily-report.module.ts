/*
 * Mounts the daily report page at the empty path, so the address comes from whichever route loads
 * this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DailyReportPage } from './daily-report.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DailyReportPage }])] })
export class DailyReportPageModule {}
