/*
 * Mounts the hub's routes with `ConfigStore` as an alias of `ProConfigStore`, so that both tokens
 * give one instance.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ConfigStore } from '../store/config-store';
import { ProConfigStore } from '../store/pro-config-store';
import { configRoutes } from './config-routes';

@NgModule({
  imports: [RouterModule.forChild(configRoutes)],
  providers: [{ provide: ConfigStore, useExisting: ProConfigStore }],
})
export class ProConfigModule {}
