import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ModifyPasswordPage } from './modify-password.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ModifyPasswordPage }])] })
export class ModifyPasswordPageModule {}
