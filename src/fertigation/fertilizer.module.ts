import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { inPreparation } from '@core/ui/in-preparation.route';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: 'config',
        loadChildren: () =>
          import('./monitor/placeholders/config.module').then((m) => m.ConfigPageModule),
      },
      {
        path: 'water-plant',
        loadComponent: () =>
          import('./monitor/placeholders/empty.pages').then((m) => m.WaterPlantPage),
      },
      inPreparation('user-view'),
      inPreparation('modify-password'),
      inPreparation('water-group-manage'),
      inPreparation('water-schema-config-view'),
      inPreparation('manual-operation'),
      inPreparation('curve'),
      inPreparation('history'),
      inPreparation('ferti-chart'),
      inPreparation('recycle-config'),
      inPreparation('recycle-jnl'),
      inPreparation('recycler-debug'),
      inPreparation('recycler-heating'),
      inPreparation(''),
    ]),
  ],
})
export class FertilizerPageModule {}
