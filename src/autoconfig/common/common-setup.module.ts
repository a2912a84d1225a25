/*
 * Routes the empty path of this feature module to the common setup page.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CommonSetupPage } from './common-setup.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CommonSetupPage }])] })
export class CommonSetupPageModule {}
