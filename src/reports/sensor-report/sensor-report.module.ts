/*
 * Shows SensorReportPage at the empty child path, wherever the module's routes are mounted.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SensorReportPage } from './sensor-report.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SensorReportPage }])] })
export class SensorReportPageModule {}
