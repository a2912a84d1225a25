/*
 * Puts the tasks page on the empty path of its feature route.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { JobConfigPage } from './job-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: JobConfigPage }])] })
export class JobConfigPageModule {}
