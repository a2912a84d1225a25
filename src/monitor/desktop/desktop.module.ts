import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DesktopPage } from './desktop.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DesktopPage }])] })
export class DesktopPageModule {}
