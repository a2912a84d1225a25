/*
 * Shows StorePage at the empty child path of its route.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { StorePage } from './store.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: StorePage }])] })
export class StorePageModule {}
