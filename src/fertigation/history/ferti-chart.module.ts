/*
 * Shows FertiChartPage at the empty path of this lazily loaded module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { FertiChartPage } from './ferti-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: FertiChartPage }])] })
export class FertiChartPageModule {}
