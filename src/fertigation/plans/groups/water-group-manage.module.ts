/*
 * Shows the irrigation group page at the empty path of its lazy route.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WaterGroupManagePage } from './water-group-manage.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: WaterGroupManagePage }])] })
export class WaterGroupManagePageModule {}
