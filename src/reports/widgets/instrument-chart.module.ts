/*
 * Shows InstrumentChartPage at the empty child path, wherever the module's routes are mounted.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { InstrumentChartPage } from './instrument-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: InstrumentChartPage }])] })
export class InstrumentChartPageModule {}
