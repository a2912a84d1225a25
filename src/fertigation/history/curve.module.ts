/*
 * Shows CurvePage at the empty path of this lazily loaded module.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CurvePage } from './curve.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CurvePage }])] })
export class CurvePageModule {}
