/*
 * Shows the watering page at the empty path below the route that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WaterjobConfigPage } from './waterjob-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: WaterjobConfigPage }])] })
export class WaterjobConfigPageModule {}
