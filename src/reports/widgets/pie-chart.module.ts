/*
 * Shows PieChartPage at the empty child path of the routes that load it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PieChartPage } from './pie-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: PieChartPage }])] })
export class PieChartPageModule {}
