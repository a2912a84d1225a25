/*
 * Mounts the house chart page at the empty path, so the address comes from whichever route loads
 * this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HouseChartPage } from './house-chart.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HouseChartPage }])] })
export class HouseChartPageModule {}
