/*
 * Collects a name, step values and levels for a plan and hands the composed record to the
 * programme page through session memory. The query steers it: revise brings a plan to change, and
 * insertIndex goes back as returnIndex after saving. ProgrammePlans then reads the record under
 * planObj and puts it into the list with that index. Leaving by the header sends no index, so no
 * list takes anything in.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { failureText } from '@core/failure';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { WayBack } from '@core/way-back';
import { HUB_ROUTES } from '../hub-routes';
import { ComposedForm, composedRecord, newLevel, readRevised } from './composed-plan';
import { SESSION_MEMORY } from './programme-memory';

/** Composes a plan for the curve programme of a standard controller. Other programs open it by its address. */
@Component({
  selector: 'app-module-chart',
  imports: [
    InputFieldComponent,
    IonButton,
    IonContent,
    IonFooter,
    PageHeaderComponent,
    PhraseFieldComponent,
    RuleActionsComponent,
  ],
  template: `
    <app-page-header heading="方案配置" (back)="leave({})" />

    <ion-content>
      <div class="page">
        <section class="card">
          <app-input-field
            name="planName"
            mode="text"
            label="方案名称："
            [value]="shown('name')"
            (typed)="type({ name: $event })"
          />
          @if (!isVentilation) {
            <app-phrase-field
              before="每增加"
              after="度,升一级"
              [value]="shown('addTemp')"
              (typed)="type({ addTemp: $event })"
            />
            <app-phrase-field
              before="回差"
              after="度"
              [value]="shown('subTemp')"
              (typed)="type({ subTemp: $event })"
            />
            <app-phrase-field
              before="最大维持时间"
              after="分钟"
              [value]="shown('keepTime')"
              (typed)="type({ keepTime: $event })"
            />
            <ion-button fill="outline" (click)="insert()">增加</ion-button>
            @if (form().levels.length > 0) {
              <p>级别: {{ form().levels.length }}</p>
            }
          }
        </section>
      </div>
    </ion-content>

    <ion-footer><app-rule-actions [actions]="actions" /></ion-footer>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class ModuleChartPage {
  private readonly wayBack = inject(WayBack);
  private readonly message = inject(AlertToastPresenter);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;

  private readonly returnIndex = this.query.get('insertIndex');
  /**
   * Query values are text, so it compares with '2' and not with a number. Any other value, or
   * none, shows the step fields and levels.
   */
  protected readonly isVentilation = this.returnIndex === '2';
  private readonly revised = readRevised(this.query.get('revise'));
  /**
   * It composes with the same arguments as savePlan(), so a change to one belongs in the other
   * too.
   */
  private readonly typed = new EntryForm<ComposedForm>(() => ({ levels: this.firstLevels() }), {
    stored: (form) => composedRecord(form, this.isVentilation, this.revised),
  });
  protected readonly form = this.typed.fields;
  protected readonly actions: readonly RuleAction[] = [
    { text: '保存', run: () => this.savePlan() },
  ];

  protected shown(field: 'name' | 'addTemp' | 'subTemp' | 'keepTime'): string {
    // Typed text wins even when it is empty: a revised addTemp of 2 shows as 2 until the field is
    // edited, and once cleared it stays blank, because ?? passes over only null and undefined.
    return this.form()[field] ?? String(this.revised?.[field] ?? '');
  }

  protected type(part: Partial<ComposedForm>): void {
    this.typed.change(part);
  }

  protected insert(): void {
    const { levels } = this.form();
    // Numbers continue from the length, so two levels are followed by newLevel(3). A new array is
    // built because the present one may belong to the revised plan.
    this.type({ levels: [...levels, newLevel(levels.length + 1)] });
  }

  protected leave(queryParams: { returnIndex?: string }): void {
    this.wayBack.to(`/${HUB_ROUTES.standard}/programme`, queryParams);
  }

  private savePlan(): void {
    // Composing and storing are both covered: if either throws, the message is shown and the page
    // stays open with what was typed.
    try {
      const plan = composedRecord(this.form(), this.isVentilation, this.revised);
      SESSION_MEMORY.set('planObj', plan);
    } catch (failure) {
      return void this.message.toast(failureText(failure));
    }
    // Done before leaving, so that the form no longer counts as changed when navigation starts.
    this.typed.markSaved();
    // Opened without insertIndex, the page returns none either, and the record is then put into no
    // list.
    this.leave(this.returnIndex === null ? {} : { returnIndex: this.returnIndex });
  }

  private firstLevels(): ComposedForm['levels'] {
    // The revised plan comes from the query, so its levels are used only if they are an array.
    // Otherwise the form starts with one level, numbered 1. An empty array is kept, and the first
    // insert() then creates level 1.
    const levels = this.revised?.['levels'];
    return Array.isArray(levels) ? levels : [newLevel(1)];
  }
}
