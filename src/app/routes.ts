/*
 * Maps the first part of an address to the module that draws it. The sign-in module is imported
 * statically, while the other entries fetch theirs with `import()`, and the router then matches
 * the rest of the address against the module's child routes. A load that fails ends the navigation
 * with an error, which `MissingPages` explains to the user. An entry's `data.from` is there for
 * `WarmUp`, which can load the page before it is opened.
 */
import { Routes } from '@angular/router';
import { LoginPageModule } from '../signin/login/login.module';

/** The sign-in page comes with the first download: loading it later would cost a slow phone several round trips. */
const login = () => LoginPageModule;

/**
 * The empty path needs `pathMatch: 'full'`, since it is a prefix of every address and would
 * otherwise be tried first for all of them. The router takes the first entry that fits but
 * compares whole segments, so `auto-config` does not catch `auto-config2`. No wildcard entry here
 * takes up unknown addresses.
 */
export const routes: Routes = [
  { path: '', pathMatch: 'full', loadChildren: login },
  { path: 'login', loadChildren: login },
  {
    path: 'home-page',
    // The file's path is a literal because the bundler must be able to read it to split the page
    // off into a file of its own. `then` picks the class, as the module is a named export and the
    // router looks by itself only for a default one.
    loadChildren: () =>
      import('../signin/home-page/home-page.module').then((m) => m.HomePagePageModule),
  },
  {
    path: 'auto-config',
    loadChildren: () =>
      import('../autoconfig/hub/standard-config.module').then((m) => m.StandardConfigModule),
  },
  {
    path: 'auto-config2',
    loadChildren: () =>
      import('../autoconfig/hub/pro-config.module').then((m) => m.ProConfigModule),
  },
  {
    path: 'manual-command',
    data: { from: 'house-detail' },
    // `from` must equal the first segment of the address that leads here. For
    // `/house-detail?id=3`, `WarmUp` splits the address into an empty text, `house-detail` and
    // `id=3`, compares the second part with `from`, and starts this load after 2000 ms. With any
    // other page open it returns `EMPTY`.
    loadChildren: () =>
      import('../control/manual-command/manual-command.module').then(
        (m) => m.ManualCommandPageModule,
      ),
  },
  {
    path: 'half-auto',
    data: { from: 'house-detail' },
    // Has the same `from` as `manual-command`, so opening `house-detail` can bring in both pages.
    loadChildren: () =>
      import('../control/half-auto/half-auto.module').then((m) => m.HalfAutoPageModule),
  },
  {
    path: 'house-report-menu',
    loadChildren: () =>
      import('../reports/menu/house-report-menu.module').then((m) => m.HouseReportMenuPageModule),
  },
  {
    path: 'change-password',
    loadChildren: () =>
      import('../admin/account/change-password.module').then((m) => m.ChangePasswordPageModule),
  },
  {
    path: 'manage-houses',
    loadChildren: () =>
      import('../admin/houses/manage-houses.module').then((m) => m.ManageHousesPageModule),
  },
  {
    path: 'add-user',
    loadChildren: () => import('../admin/account/add-user.module').then((m) => m.AddUserPageModule),
  },
  {
    path: 'reset-user',
    loadChildren: () =>
      import('../admin/account/reset-user.module').then((m) => m.ResetUserPageModule),
  },
  {
    path: 'fertilizer',
    data: { kind: 'machine' },
    // This `data` has no `from`, so `WarmUp` leaves the page alone and it loads when it is opened.
    // The router hands `kind` on to a child route with an empty path.
    loadChildren: () =>
      import('../fertigation/fertilizer.module').then((m) => m.FertilizerPageModule),
  },
  {
    path: 'user-view',
    loadChildren: () =>
      import('../admin/user-view/user-view.module').then((m) => m.UserViewPageModule),
  },
  {
    path: 'desktop',
    loadChildren: () =>
      import('../monitor/desktop/desktop.module').then((m) => m.DesktopPageModule),
  },
  {
    path: 'system-config',
    loadChildren: () =>
      import('../setup/device-form/system-config.module').then((m) => m.SystemConfigPageModule),
  },
  {
    path: 'set-net',
    loadChildren: () => import('../control/set-net/set-net.module').then((m) => m.SetNetPageModule),
  },
  {
    path: 'line-chart',
    loadChildren: () =>
      import('../reports/widgets/line-chart.module').then((m) => m.LineChartPageModule),
  },
  {
    path: 'pie-chart',
    loadChildren: () =>
      import('../reports/widgets/pie-chart.module').then((m) => m.PieChartPageModule),
  },
  {
    path: 'column-chart',
    loadChildren: () =>
      import('../reports/widgets/column-chart.module').then((m) => m.ColumnChartPageModule),
  },
  {
    path: 'instrument-chart',
    loadChildren: () =>
      import('../reports/widgets/instrument-chart.module').then((m) => m.InstrumentChartPageModule),
  },
  {
    path: 'module-chart',
    loadChildren: () =>
      import('../autoconfig/curves/module-chart.module').then((m) => m.ModuleChartPageModule),
  },
  {
    path: 'house-detail',
    // The `data.from` of `manual-command` and `half-auto` repeats this path. The texts have to
    // change together, or those pages lose their early load without any error.
    loadChildren: () =>
      import('../monitor/house-detail/house-detail.module').then((m) => m.HouseDetailPageModule),
  },
  {
    path: 'house-parameter',
    loadChildren: () =>
      import('../control/house-parameter/house-parameter.module').then(
        (m) => m.HouseParameterPageModule,
      ),
  },
  {
    path: 'store',
    loadChildren: () => import('../warehouse/stock-in/store.module').then((m) => m.StorePageModule),
  },
  {
    path: 'deliver',
    loadChildren: () => import('../warehouse/deliver.module').then((m) => m.DeliverPageModule),
  },
  {
    path: 'inquery',
    loadChildren: () =>
      import('../warehouse/stock/inquery.module').then((m) => m.InqueryPageModule),
  },
  {
    path: 'parameter',
    loadChildren: () =>
      import('../warehouse/parameters/parameter.module').then((m) => m.ParameterPageModule),
  },
  {
    path: 'locale-devices',
    loadChildren: () =>
      import('../signin/locale-devices/locale-devices.module').then(
        (m) => m.LocaleDevicesPageModule,
      ),
  },
  {
    path: 'sms-config',
    loadChildren: () => import('../setup/sms/sms-config.module').then((m) => m.SmsConfigPageModule),
  },
  {
    path: 'wendix',
    // The module's child paths continue this one: of `wendix/joint/onecontroller` the first
    // segment is matched here and the other two in the module.
    loadChildren: () => import('./placeholders/wendix.module').then((m) => m.WendixPageModule),
  },
  {
    path: 'version',
    loadChildren: () =>
      import('../admin/enterprises/version.module').then((m) => m.VersionPageModule),
  },
  {
    path: 'show',
    loadChildren: () => import('./placeholders/show.module').then((m) => m.ShowPageModule),
  },
  {
    path: 'set-led-head',
    loadChildren: () =>
      import('../setup/led-title/set-led-head.module').then((m) => m.SetLedHeadPageModule),
  },
  {
    path: 'new-desktop',
    loadChildren: () =>
      import('../signin/new-desktop/new-desktop.module').then((m) => m.NewDesktopPageModule),
  },
  {
    path: 'house-chart',
    loadChildren: () =>
      import('../reports/house-chart/house-chart.module').then((m) => m.HouseChartPageModule),
  },
  {
    path: 'disable-switcher',
    loadChildren: () =>
      import('../setup/disabled-relays/disable-switcher.module').then(
        (m) => m.DisableSwitcherPageModule,
      ),
  },
  {
    path: 'update-switch-name',
    loadChildren: () =>
      import('../setup/names/update-switch-name.module').then((m) => m.UpdateSwitchNamePageModule),
  },
  {
    path: 'sensor-report',
    loadChildren: () =>
      import('../reports/sensor-report/sensor-report.module').then((m) => m.SensorReportPageModule),
  },
];
