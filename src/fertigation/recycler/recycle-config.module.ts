import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RecycleConfigPage } from './recycle-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RecycleConfigPage }])] })
export class RecycleConfigPageModule {}
