import { NgModule, inject } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ConfigStore } from '../store/config-store';
import { ProTemperatureConfigPage } from './pro-temperature-config.page';
import { TemperatureConfigPage } from './temperature-config.page';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        canMatch: [() => inject(ConfigStore).edition === 'pro'],
        component: ProTemperatureConfigPage,
      },
      { path: '', component: TemperatureConfigPage },
    ]),
  ],
})
export class TemperatureConfigPageModule {}
