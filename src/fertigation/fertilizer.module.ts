/*
 * Maps the URLs below the fertigation area to their pages and loads the code of each only when its
 * route is first visited. Two routes name a component directly through `loadComponent`; the others
 * load a module through `loadChildren`, whose own routes are then matched against what is left of
 * the URL. Such a module therefore needs a route with an empty path to show a page at the address
 * given here.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';

@NgModule({
  imports: [
    RouterModule.forChild([
      {
        path: '',
        pathMatch: 'full',
        // With `pathMatch: 'full'` this route matches only when nothing of the URL is left to
        // match.
        loadComponent: () => import('./monitor/fertilizer.page').then((m) => m.FertilizerPage),
      },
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
      {
        path: 'user-view',
        loadChildren: () => import('./users/user-view.module').then((m) => m.UserViewPageModule),
      },
      {
        path: 'modify-password',
        loadChildren: () =>
          import('./users/modify-password.module').then((m) => m.ModifyPasswordPageModule),
      },
      {
        path: 'water-group-manage',
        loadChildren: () =>
          import('./plans/groups/water-group-manage.module').then(
            (m) => m.WaterGroupManagePageModule,
          ),
      },
      {
        path: 'water-schema-config-view',
        loadChildren: () =>
          import('./plans/strategies/water-schema-config-view.module').then(
            (m) => m.WaterSchemaConfigViewPageModule,
          ),
      },
      {
        path: 'manual-operation',
        data: { from: 'fertilizer' },
        // The static `data` above is handed on through the activated route, where the loaded page
        // can read `from`.
        loadChildren: () =>
          import('./manual/manual-operation.module').then((m) => m.ManualOperationPageModule),
      },
      {
        path: 'curve',
        loadChildren: () => import('./history/curve.module').then((m) => m.CurvePageModule),
      },
      {
        path: 'history',
        loadChildren: () => import('./history/history.module').then((m) => m.HistoryPageModule),
      },
      {
        path: 'ferti-chart',
        // The machine is not part of this path: the page reads `series`, `address` and `local`
        // from the query string, so links have to carry them.
        loadChildren: () =>
          import('./history/ferti-chart.module').then((m) => m.FertiChartPageModule),
      },
      {
        path: 'recycle-config',
        loadChildren: () =>
          import('./recycler/recycle-config.module').then((m) => m.RecycleConfigPageModule),
      },
      {
        path: 'recycle-jnl',
        loadChildren: () =>
          import('./recycler/recycle-jnl.module').then((m) => m.RecycleJnlPageModule),
      },
      {
        path: 'recycler-debug',
        loadChildren: () =>
          import('./recycler/recycler-debug.module').then((m) => m.RecyclerDebugPageModule),
      },
      {
        path: 'recycler-heating',
        loadChildren: () =>
          import('./recycler/recycler-heating.module').then((m) => m.RecyclerHeatingPageModule),
      },
    ]),
  ],
})
export class FertilizerPageModule {}
