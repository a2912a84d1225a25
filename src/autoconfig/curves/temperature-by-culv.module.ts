/*
 * Makes TemperatureByCulvPage the page at the empty path of its own child route.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TemperatureByCulvPage } from './temperature-by-culv.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TemperatureByCulvPage }])] })
export class TemperatureByCulvPageModule {}
