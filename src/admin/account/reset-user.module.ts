import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ResetUserPage } from './reset-user.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ResetUserPage }])] })
export class ResetUserPageModule {}
