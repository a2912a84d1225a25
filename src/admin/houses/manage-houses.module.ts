import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ManageHousesPage } from './manage-houses.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ManageHousesPage }])] })
export class ManageHousesPageModule {}
