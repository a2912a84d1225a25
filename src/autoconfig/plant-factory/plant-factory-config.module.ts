/*
 * Shows PlantFactoryConfigPage at the empty path below whichever route loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PlantFactoryConfigPage } from './plant-factory-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: PlantFactoryConfigPage }])] })
export class PlantFactoryConfigPageModule {}
