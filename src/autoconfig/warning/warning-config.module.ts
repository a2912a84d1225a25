/*
 * Shows the warning page at the empty path below wherever this module is mounted.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WarningConfigPage } from './warning-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: WarningConfigPage }])] })
export class WarningConfigPageModule {}
