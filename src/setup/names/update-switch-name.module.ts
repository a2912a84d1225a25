/*
 * Routes the empty child path to the page that renames relays and devices.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UpdateSwitchNamePage } from './update-switch-name.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UpdateSwitchNamePage }])] })
export class UpdateSwitchNamePageModule {}
