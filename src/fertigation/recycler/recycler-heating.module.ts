import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RecyclerHeatingPage } from './recycler-heating.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RecyclerHeatingPage }])] })
export class RecyclerHeatingPageModule {}
