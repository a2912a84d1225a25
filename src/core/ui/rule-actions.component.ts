import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { CommandDirective } from './command.directive';

export interface RuleAction {
  readonly text: string;
  readonly run: () => unknown;
  readonly disabled?: boolean;
  /** Where the main one is not the first. */
  readonly isMain?: boolean;
  /** It deletes or stops something. */
  readonly isDanger?: boolean;
  /** It may be tapped many times in a row, such as moving a line up. */
  readonly isRepeated?: boolean;
}

/**
 * Buttons in rows of two or three, what deletes last and apart. In an `<ion-footer>` behind the page's content
 * they stay within reach; in a card they serve what stands above them.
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
    /* Four characters and "temperature" fit into a third of a phone. */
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

/** What is done in a hurry, such as a stop, is the main action and stays in its place. */
function isLast({ isDanger, isMain }: RuleAction): boolean {
  return !!isDanger && !isMain;
}
