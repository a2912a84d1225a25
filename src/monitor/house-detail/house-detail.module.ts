import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HouseDetailPage } from './house-detail.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HouseDetailPage }])] })
export class HouseDetailPageModule {}
