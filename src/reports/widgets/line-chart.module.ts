/*
 * Shows LineChartPage at the empty child path of the routes that load it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LineChartPage } from './line-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: LineChartPage }])] })
export class LineChartPageModule {}
