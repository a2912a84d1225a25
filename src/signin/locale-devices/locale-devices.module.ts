import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LocaleDevicesPage } from './locale-devices.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: LocaleDevicesPage }])] })
export class LocaleDevicesPageModule {}
