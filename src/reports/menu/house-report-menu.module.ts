/*
 * Routes the report menu at the empty path and the two reports below it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HouseReportMenuPage } from './house-report-menu.page';

@NgModule({
  imports: [
    RouterModule.forChild([
      { path: '', component: HouseReportMenuPage },
      {
        path: 'daily-report',
        // The dynamic import fetches the report's code when its route is first needed, not with
        // the menu.
        loadChildren: () =>
          import('../daily-report/daily-report.module').then((m) => m.DailyReportPageModule),
      },
      {
        path: 'month-report',
        // Loaded on demand like the daily report, so opening one does not load the other.
        loadChildren: () =>
          import('../month-report/month-report.module').then((m) => m.MonthReportPageModule),
      },
    ]),
  ],
})
export class HouseReportMenuPageModule {}
