/*
 * Shows the device's form page at the module's own root path.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SystemConfigPage } from './system-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SystemConfigPage }])] })
export class SystemConfigPageModule {}
