import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RecycleJnlPage } from './recycle-jnl.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RecycleJnlPage }])] })
export class RecycleJnlPageModule {}
