import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { CommandDirective } from './command.directive';

export interface RuleAction {
  readonly text: string;
  readonly run: () => unknown;
  readonly disabled?: boolean;
  /** Whether this is the main action. By default the first one is. */
  readonly isMain?: boolean;
  /** True for an action that deletes or stops something. */
  readonly isDanger?: boolean;
  /** True for an action that may be tapped many times in a row, such as moving a line up. */
  readonly isRepeated?: boolean;
}

/**
 * Action buttons in rows of two or three. Buttons that delete something stand last, and the gaps are wider
 * then. In an `<ion-footer>` behind the page's content the buttons stay within reach; in a card they serve what
 * stands above them.
 */
@Component({
  selector: 'app-rule-actions',
  imports: [CommandDirective, IonButton],
  template: `
    <div [style.--columns]="columns()" [class.apart]="isApart()">
      @for (action of ordered(); track $index) {
        <ion-button
          [fill]="(action.isMain ?? action === actions()[0]) ? 'solid' : 'outline'"
          [color]="action.isDanger ? 'danger' : undefined"
          [disabled]="!!action.disabled"
          [appCommand]="action.run"
          [repeats]="action.isRepeated ? action.text : undefined"
          >{{ action.text }}</ion-button
        >
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: grid;
      grid-template-columns: repeat(var(--columns), minmax(0, 1fr));
      gap: var(--app-space-s);
    }
    .apart {
      column-gap: var(--app-space-m);
    }
    /* Narrow enough for four Chinese characters or "temperature" in a third of a phone's width. */
    ion-button {
      --padding-start: var(--app-space-xs);
      --padding-end: var(--app-space-xs);
    }
    :host-context(ion-footer) div {
      max-width: var(--app-form-width);
      margin: 0 auto;
      padding: var(--app-space-s) var(--app-space-m);
    }
  `,
})
export class RuleActionsComponent {
  readonly actions = input.required<readonly RuleAction[]>();
  readonly inARow = input<2 | 3>();
  protected readonly ordered = computed(() => [
    ...this.actions().filter((action) => !isLast(action)),
    ...this.actions().filter(isLast),
  ]);
  protected readonly isApart = computed(() => this.actions().some(isLast));
  protected readonly columns = computed(() => {
    const count = this.actions().length;
    return count === 1 ? 1 : (this.inARow() ?? ([2, 4].includes(count) ? 2 : 3));
  });
}

/**
 * Actions that delete something go last. A dangerous main action, such as a stop, is needed in a hurry and
 * keeps its place.
 */
function isLast({ isDanger, isMain }: RuleAction): boolean {
  return !!isDanger && !isMain;
}
