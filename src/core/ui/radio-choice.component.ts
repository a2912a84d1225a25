import { Component, input, output } from '@angular/core';
import { Choice } from './choice.component';

let groups = 0;

/** One of a few values, all in sight. */
@Component({
  selector: 'app-radio-choice',
  template: `
    <div role="radiogroup" [attr.aria-label]="label()">
      @for (choice of choices(); track choice.value) {
        <label>
          <input
            type="radio"
            [name]="group"
            [checked]="value() === choice.value"
            [disabled]="disabled()"
            (change)="chosen.emit(choice.value)"
          />
          {{ choice.text }}
        </label>
      }
    </div>
  `,
  styles: `
    div {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
      gap: var(--app-space-s);
    }
    label {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
      min-height: var(--app-touch);
    }
  `,
})
export class RadioChoiceComponent<T extends string> {
  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice<T>[]>();
  readonly value = input.required<string>();
  readonly disabled = input(false);
  readonly chosen = output<T>();

  protected readonly group = `radio-choice-${groups++}`;
}
