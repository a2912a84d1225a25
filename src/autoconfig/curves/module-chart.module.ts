/*
 * Mounts the page that composes plans at the empty child path.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ModuleChartPage } from './module-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ModuleChartPage }])] })
export class ModuleChartPageModule {}
