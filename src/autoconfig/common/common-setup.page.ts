/*
 * Shows the zone-wide values as text fields and puts them into the configuration in memory. The
 * fields start from the store, typed text replaces single entries, and submitting turns the
 * entries into one change. Nothing is sent to the controller here: the closing toast asks the user
 * to go back and submit there.
 */
import { Component, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { CommandDirective } from '@core/ui/command.directive';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { COMMON_VALUES, CommonKey, commonValuesChange, readCommonValues } from './common-values';

/** Three values that hold for a whole zone. */
@Component({
  selector: 'app-common-setup',
  imports: [IonContent, IonButton, CommandDirective, InputFieldComponent, PageHeaderComponent],
  template: `
    <app-page-header heading="温室通用设置" (back)="page.back()" />
    <ion-content>
      <div class="page">
        <section class="card">
          @for (row of rows; track row.key) {
            <app-input-field
              [label]="row.label"
              [unit]="row.unit"
              placeholder="27"
              [value]="entries()[row.key]"
              (typed)="enter(row.key, $event)"
            />
          }
        </section>
        <div class="pair">
          <ion-button size="large" [appCommand]="onSave">提交</ion-button>
          <ion-button size="large" fill="outline" (click)="page.back()">返回</ion-button>
        </div>
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  providers: [CONFIG_PAGE],
})
export class CommonSetupPage {
  protected readonly page = inject(ConfigPage);
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);

  protected readonly rows = COMMON_VALUES;
  /**
   * A linkedSignal can be written, so typing changes it, yet it is computed anew when a signal
   * behind its initial value changes.
   */
  private readonly typed = new EntryForm(() => readCommonValues(this.store, this.store.edition), {
    state: (initial) => linkedSignal(initial),
  });
  protected readonly entries = this.typed.fields;

  protected enter(key: CommonKey, text: string): void {
    this.typed.change({ [key]: text });
  }

  protected readonly onSave = (): void => {
    const change = commonValuesChange(this.entries(), this.store.edition);
    // One entry that is no number holds back the others too. An emptied field is refused in the
    // pro edition, while the standard edition stores it as 0.
    if (!change) return void this.message.mention('提示', '请完整填写有效的通用配置数值');
    // `save` has already told the user why it failed. Returning here keeps the form from being
    // marked as saved.
    if (!this.page.save(change)) return;
    this.typed.markSaved();
    void this.message.toast('已经存入内存，请返回上一级提交');
  };
}
