import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HomePagePage } from './home-page.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HomePagePage }])] })
export class HomePagePageModule {}
