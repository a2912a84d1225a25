/*
 * The wildcard route answers whatever path is left for this module with one page.
 */
import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { InPreparationPage } from './in-preparation.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '**', component: InPreparationPage }])] })
export class InPreparationModule {}
