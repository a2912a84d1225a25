/*
 * Shows ColumnChartPage at the empty child path of the routes that load it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ColumnChartPage } from './column-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ColumnChartPage }])] })
export class ColumnChartPageModule {}
