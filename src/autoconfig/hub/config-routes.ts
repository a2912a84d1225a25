/*
 * Builds the hub's route table: an empty path that shows `AutoConfigPage`, and lazily loaded pages
 * for the single topics. The topic pages stand in `pages` with little more than path and import;
 * the map into `configRoutes` gives them their guard and the setting that reruns it. Since each
 * entry is spread last, its own keys win over these shared ones. Leaving the hub is decided by the
 * component itself, which is handed the address about to be opened.
 */
import { RouterStateSnapshot, Routes } from '@angular/router';
import { AutoConfigPage } from './auto-config.page';
import { byWayOfAnyHub, byWayOfHub } from './by-way-of-hub';

/**
 * Not routable by itself: an entry gets `byWayOfHub` only in the map below, and a `canActivate`
 * written here replaces that guard instead of adding to it.
 */
const pages: Routes = [
  {
    path: 'temperature-config',
    loadChildren: () =>
      import('../temperature/temperature-config.module').then((m) => m.TemperatureConfigPageModule),
  },
  {
    path: 'light-config',
    loadChildren: () =>
      import('../light/indoor/light-config.module').then((m) => m.LightConfigPageModule),
  },
  {
    path: 'job-config',
    loadChildren: () => import('../tasks/job-config.module').then((m) => m.JobConfigPageModule),
  },
  {
    path: 'light-byout-config',
    loadChildren: () =>
      import('../light/weather/light-byout-config.module').then(
        (m) => m.LightByoutConfigPageModule,
      ),
  },
  {
    path: 'warning-config',
    loadChildren: () =>
      import('../warning/warning-config.module').then((m) => m.WarningConfigPageModule),
  },
  {
    path: 'restrain-config',
    loadChildren: () =>
      import('../constraints/restrain-config.module').then((m) => m.RestrainConfigPageModule),
  },
  {
    path: 'feed-light-config',
    loadChildren: () =>
      import('../fill-light/feed-light-config.module').then((m) => m.FeedLightConfigPageModule),
  },
  {
    path: 'waterjob-config',
    loadChildren: () =>
      import('../watering/waterjob-config.module').then((m) => m.WaterjobConfigPageModule),
  },
  {
    path: 'plant-factory-config',
    loadChildren: () =>
      import('../plant-factory/plant-factory-config.module').then(
        (m) => m.PlantFactoryConfigPageModule,
      ),
  },
  {
    path: 'air-condition-config',
    loadChildren: () =>
      import('../air-conditioner/air-condition-config.module').then(
        (m) => m.AirConditionConfigPageModule,
      ),
  },
  {
    path: 'temperature-by-culv',
    canActivate: [byWayOfAnyHub],
    // `byWayOfAnyHub` is the only guard here, since it takes the place of `byWayOfHub`. The router
    // fetches the module while it matches the address, before `canActivate` runs, so a refused
    // visit can still load it.
    loadChildren: () =>
      import('../curves/temperature-by-culv.module').then((m) => m.TemperatureByCulvPageModule),
  },
  {
    path: 'programme',
    canActivate: [byWayOfAnyHub],
    loadChildren: () => import('../curves/programme.module').then((m) => m.ProgrammePageModule),
  },
  {
    path: 'add-programme',
    canActivate: [byWayOfAnyHub],
    loadChildren: () =>
      import('../curves/add-programme.module').then((m) => m.AddProgrammePageModule),
  },
  {
    path: 'template-config',
    loadChildren: () =>
      import('../templates/template-config.module').then((m) => m.TemplateConfigPageModule),
  },
  {
    path: 'hot-cool-config',
    loadChildren: () =>
      import('../curves/hot-cool-config.module').then((m) => m.HotCoolConfigPageModule),
  },
  {
    path: 'common-setup',
    loadChildren: () =>
      import('../common/common-setup.module').then((m) => m.CommonSetupPageModule),
  },
  {
    path: 'dev-conf',
    loadChildren: () => import('../peripheral/dev-conf.module').then((m) => m.DevConfPageModule),
  },
];

/** Pages of both editions; the `ConfigStore` that they are given says which one it is. */
export const configRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    component: AutoConfigPage,
    canDeactivate: [
      (hub: AutoConfigPage, _route: unknown, _state: unknown, next: RouterStateSnapshot) =>
        hub.mayLeaveFor(next.url),
    ],
  },
  ...pages.map((page) => ({
    canActivate: [byWayOfHub],
    // The same page for another zone: only the query differs.
    runGuardsAndResolvers: 'paramsOrQueryParamsChange' as const,
    ...page,
  })),
  {
    path: 'energy-station',
    // Stands outside the map, so it has no hub guard, and a change of the query alone reruns
    // nothing by the router's default.
    loadChildren: () =>
      import('../peripheral/energy-station.module').then((m) => m.EnergyStationPageModule),
  },
];
