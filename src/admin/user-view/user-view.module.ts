/*
 * Shows `UserViewPage` at the empty path below wherever this module is mounted.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UserViewPage } from './user-view.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UserViewPage }])] })
export class UserViewPageModule {}
