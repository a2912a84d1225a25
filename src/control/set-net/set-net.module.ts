import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SetNetPage } from './set-net.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SetNetPage }])] })
export class SetNetPageModule {}
