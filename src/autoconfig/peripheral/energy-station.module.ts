/*
 * Shows EnergyStationPage at the empty path below whichever route loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { EnergyStationPage } from './energy-station.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: EnergyStationPage }])] })
export class EnergyStationPageModule {}
