/*
 * Shows WaterSchemaConfigViewPage at the empty path below the route that loads this module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WaterSchemaConfigViewPage } from './water-schema-config-view.page';

@NgModule({
  imports: [RouterModule.forChild([{ path: '', component: WaterSchemaConfigViewPage }])],
})
export class WaterSchemaConfigViewPageModule {}
