/*
 * Makes the manual control page the default route of this feature module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ManualCommandPage } from './manual-command.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ManualCommandPage }])] })
export class ManualCommandPageModule {}
