import { Routes } from '@angular/router';
import { inPreparation } from '@core/ui/in-preparation.route';

/** Pages of both editions; the `ConfigStore` that they are given says which one it is. */
export const configRoutes: Routes = [
  inPreparation('temperature-config'),
  inPreparation('light-config'),
  inPreparation('job-config'),
  inPreparation('light-byout-config'),
  inPreparation('warning-config'),
  {
    path: 'restrain-config',
    loadChildren: () =>
      import('../constraints/restrain-config.module').then((m) => m.RestrainConfigPageModule),
  },
  inPreparation('feed-light-config'),
  inPreparation('waterjob-config'),
  inPreparation('plant-factory-config'),
  inPreparation('air-condition-config'),
  inPreparation('temperature-by-culv'),
  inPreparation('programme'),
  inPreparation('add-programme'),
  inPreparation('template-config'),
  inPreparation('hot-cool-config'),
  inPreparation('common-setup'),
  inPreparation('dev-conf'),
  inPreparation('energy-station'),
  inPreparation(''),
];
