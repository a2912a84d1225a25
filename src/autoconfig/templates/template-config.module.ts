import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TemplateConfigPage } from './template-config.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TemplateConfigPage }])] })
export class TemplateConfigPageModule {}
