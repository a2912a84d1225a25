import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { FertilizerUserViewPage } from './user-view.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: FertilizerUserViewPage }])] })
export class UserViewPageModule {}
