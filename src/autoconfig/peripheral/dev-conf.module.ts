/*
 * Shows DevConfPage at the empty path below whichever route loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DevConfPage } from './dev-conf.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DevConfPage }])] })
export class DevConfPageModule {}
