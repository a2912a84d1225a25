/*
 * Shows the light influence of a period as one summary line and edits its table in a modal dialog.
 * Opening hands `rows` to `draft`, the table is bound to `draft` alone, and confirming passes it
 * back to `rows` once it has no fault. Until then the parent sees none of the edits.
 */
import { Component, ElementRef, model, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { CurveTableComponent } from '@core/ui/curve-table.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { LightInfluence, lightInfluenceFault, lightInfluenceSummary } from './ventilation';

/** How the light outside shifts the temperatures of a period: one line, and its table in a dialog. */
@Component({
  selector: 'app-light-influence',
  imports: [CurveTableComponent, IonButton, RuleActionsComponent],
  template: `
    <span>{{ summary(rows()) }}</span>
    <ion-button fill="outline" (click)="open()">光照影响设置</ion-button>
    <dialog #dialog aria-label="光照影响设置">
      <app-curve-table heading="光照影响设置" [fixed]="true" [columns]="columns" [(rows)]="draft" />
      <p role="alert">{{ fault() }}</p>
      <app-rule-actions [actions]="actions" />
    </dialog>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-s);
    }
    span {
      overflow-wrap: anywhere;
    }
    dialog {
      width: min(92vw, var(--app-form-width));
      max-height: 90vh;
      padding: var(--app-space-m);
      border: 0;
      border-radius: var(--app-radius);
      background: var(--app-raised);
      color: var(--app-text);
    }
    p {
      color: var(--app-trouble);
    }
    dialog::backdrop {
      background: var(--app-shade);
    }
  `,
})
export class LightInfluenceComponent {
  readonly rows = model.required<readonly LightInfluence[]>();

  /**
   * Holds the edits until they are confirmed, so closing the dialog in another way leaves `rows`
   * as it was.
   */
  protected readonly draft = signal<readonly LightInfluence[]>([]);
  /** A toast would lie behind the dialog. */
  protected readonly fault = signal<string | undefined>(undefined);
  protected readonly summary = lightInfluenceSummary;
  protected readonly columns = [
    { field: 'illuminanceLux', heading: '光照(lux)', cell: '光照' },
    { field: 'temperatureInfluence', heading: '影响温度' },
  ] as const;
  /**
   * The arrow functions put off reading `dialog`, which is declared further down and has an
   * element only once the view exists.
   */
  protected readonly actions = [
    { text: '确定', run: () => this.confirm() },
    { text: '取消', run: () => this.dialog().nativeElement.close() },
  ];
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');

  protected open(): void {
    // Starting from `rows` each time drops what a cancelled round left in the draft.
    this.draft.set(this.rows());
    // Without this the fault of an abandoned attempt would greet the next one.
    this.fault.set(undefined);
    this.dialog().nativeElement.showModal();
  }

  private confirm(): void {
    // Set even when there is no fault, which clears an earlier message; with one, the dialog stays
    // open and `rows` untouched.
    this.fault.set(lightInfluenceFault(this.draft()));
    if (this.fault() !== undefined) return;
    this.rows.set(this.draft());
    this.dialog().nativeElement.close();
  }
}
