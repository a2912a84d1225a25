/*
 * Makes the list of curtain motors the default route of this feature module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HouseParameterPage } from './house-parameter.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HouseParameterPage }])] })
export class HouseParameterPageModule {}
