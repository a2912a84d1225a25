import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RecyclerDebugPage } from './recycler-debug.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RecyclerDebugPage }])] })
export class RecyclerDebugPageModule {}
