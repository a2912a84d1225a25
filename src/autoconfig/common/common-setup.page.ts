import { Component, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { OpenedZone } from '../opened-zone';
import { ConfigStore } from '../store/config-store';
import { COMMON_VALUES, CommonKey, commonValuesChange, readCommonValues } from './common-values';

/** Three values that hold for a whole zone. */
@Component({
  selector: 'app-common-setup',
  imports: [IonContent, IonButton, PageHeaderComponent],
  template: `
    <app-page-header heading="温室通用设置" (back)="nav.back()" />
    <ion-content>
      <div class="page">
        <div class="card">
          @for (row of rows; track row.key) {
            <label class="field">
              <span>{{ row.label }}</span>
              <input
                #field
                type="number"
                step="any"
                placeholder="27"
                [value]="entries()[row.key]"
                (input)="enter(row.key, field.value)"
              />
              <span class="unit">{{ row.unit }}</span>
            </label>
          }
        </div>
        <div class="actions">
          <ion-button fill="outline" (click)="nav.back()">返回</ion-button>
          <ion-button (click)="onSave()">提交</ion-button>
        </div>
      </div>
    </ion-content>
  `,
  styleUrl: '../forms.scss',
  providers: [OpenedZone],
})
export class CommonSetupPage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  protected readonly nav = inject(NavController);

  protected readonly rows = COMMON_VALUES;
  protected readonly entries = linkedSignal(() => readCommonValues(this.store, this.store.edition));

  constructor() {
    inject(OpenedZone);
  }

  protected enter(key: CommonKey, text: string): void {
    this.entries.update((entries) => ({ ...entries, [key]: text }));
  }

  protected onSave(): void {
    const change = commonValuesChange(this.entries(), this.store.edition);
    if (!change) return void this.message.mention('提示', '请完整填写有效的通用配置数值');
    try {
      this.store.edit(change);
      void this.message.toast('已经存入内存，请返回上一级提交');
    } catch (failure) {
      void this.message.mention('配置保存失败', failureText(failure));
    }
  }
}
