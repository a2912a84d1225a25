import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { NewDesktopPage } from './new-desktop.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: NewDesktopPage }])] })
export class NewDesktopPageModule {}
