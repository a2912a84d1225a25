/*
 * Mounts the plan editing page at the empty child path, without adding a segment.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HotCoolConfigPage } from './hot-cool-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HotCoolConfigPage }])] })
export class HotCoolConfigPageModule {}
