/*
 * Collects the settings of one curtain on several tabs and hands them to the programme page as a
 * single record. The tabs and their fields come from the curtain plan, and what is typed gathers
 * in one form that all tabs share, so changing the tab loses nothing. Saving converts the form,
 * leaves the record in the programme memory under windPlan and then goes back.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { CURTAIN_TABS, NEW_CURTAIN, curtainRecord } from './curtain-plan';
import { memoryOf } from './programme-memory';
import { programme } from './programme.texts';
import { UNNAMED_DEVICE } from './unnamed-device';

/** How one curtain ventilates. The programme page, which waits beneath, adds it to the chosen plan. */
@Component({
  selector: 'app-add-programme',
  imports: [
    ChoiceComponent,
    InputFieldComponent,
    IonContent,
    IonFooter,
    TabsComponent,
    PageHeaderComponent,
    RuleActionsComponent,
  ],
  providers: [CONFIG_PAGE],
  template: `
    <app-page-header heading="幕布设置" (back)="page.back('programme', returnQuery)" />

    <ion-content>
      <div class="page">
        <app-tabs [tabs]="tabs" [(open)]="tab" />
        <section class="card">
          @for (one of fields(); track one.field) {
            @if (one.choices) {
              <app-choice
                placeholder="请选择"
                [name]="one.field"
                [label]="one.label"
                [choices]="one.choices"
                [value]="form()[one.field] ?? ''"
                (chosen)="type(one.field, $event)"
              />
            } @else {
              <app-input-field
                [name]="one.field"
                [mode]="one.kind ? 'text' : 'decimal'"
                [label]="one.label"
                [unit]="one.unit ?? ''"
                [value]="form()[one.field] ?? ''"
                (typed)="type(one.field, $event)"
              />
            }
          }
        </section>
      </div>
    </ion-content>

    <ion-footer><app-rule-actions [actions]="actions" /></ion-footer>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class AddProgrammePage {
  private readonly store = inject(ConfigStore);
  private readonly message = inject(AlertToastPresenter);
  protected readonly page = inject(ConfigPage);

  /**
   * Goes along on both ways back, by the header and after saving, so the programme page is reached
   * with the same query.
   */
  protected readonly returnQuery = this.store.edition === 'standard' ? UNNAMED_DEVICE : {};
  protected readonly tabs = CURTAIN_TABS.map(({ title }) => ({ value: title, text: title }));
  protected readonly tab = this.page.perDevice(() => CURTAIN_TABS[0]!.title);
  /**
   * The title serves as the value of a tab, so titles must differ. The lookup finds its tab as
   * long as the open value is one of these titles.
   */
  protected readonly fields = computed(
    () => CURTAIN_TABS.find(({ title }) => title === this.tab())!.fields,
  );
  /**
   * The form is given the same conversion that save uses, so both agree on what the typed texts
   * amount to as a record.
   */
  private readonly typed = new EntryForm(() => NEW_CURTAIN, {
    stored: curtainRecord,
  });
  protected readonly form = this.typed.fields;
  protected readonly actions: readonly RuleAction[] = [
    { text: textsOf(programme).save, run: () => this.save() },
  ];

  /**
   * Fields of every kind come through here as text; numbers are made of them only in
   * curtainRecord.
   */
  protected type(field: string, text: string): void {
    this.typed.change({ [field]: text });
  }

  private save(): void {
    try {
      memoryOf(this.store).set('windPlan', curtainRecord(this.form()));
    } catch (failure) {
      // Leaves before the form is marked as saved and before the page is left, so the entries stay
      // and saving can be tried again.
      return void this.message.toast(failureText(failure));
    }
    this.typed.markSaved();
    // Only a saved curtain adds windPlan to the query; the header's way back goes without it.
    this.page.back('programme', { ...this.returnQuery, windPlan: true });
  }
}
