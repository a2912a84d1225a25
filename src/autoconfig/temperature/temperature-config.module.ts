import { NgModule, inject } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ConfigStore } from '../store/config-store';
import { ProTemperatureConfigPage } from './pro-temperature-config.page';
import { TemperatureConfigPage } from './temperature-config.page';

/** Whichever way the page is left, what is typed there is not dropped without a question. */
const mayLeave = (page: TemperatureConfigPage | ProTemperatureConfigPage) =>
  page.periods.mayLeave();

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        canMatch: [() => inject(ConfigStore).edition === 'pro'],
        canDeactivate: [mayLeave],
        component: ProTemperatureConfigPage,
      },
      { path: '', canDeactivate: [mayLeave], component: TemperatureConfigPage },
    ]),
  ],
})
export class TemperatureConfigPageModule {}
