import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { VersionPage } from './version.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: VersionPage }])] })
export class VersionPageModule {}
