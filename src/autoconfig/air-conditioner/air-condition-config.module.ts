/*
 * Puts the page at the empty child path, so the parent route's own address opens it.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AirConditionConfigPage } from './air-condition-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AirConditionConfigPage }])] })
export class AirConditionConfigPageModule {}
