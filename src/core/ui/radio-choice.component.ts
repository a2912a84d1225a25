/*
 * Lays out native radio buttons in a grid and emits the value of the one that the user picks. The
 * checked button is derived from `value`, so the parent has to feed the chosen value back to keep
 * both in step.
 */
import { Component, computed, input, output } from '@angular/core';
import { Choice } from './choice.component';

/**
 * Shared by all instances, which is what makes their group names differ.
 */
let groups = 0;

/** Radio buttons to choose one of a few values, all of them in sight. */
@Component({
  selector: 'app-radio-choice',
  template: `
    <div role="radiogroup" [attr.aria-label]="label()" [style.grid-template-columns]="columns()">
      @for (choice of choices(); track choice.value) {
        <label>
          <input
            type="radio"
            [name]="group"
            [checked]="value() === choice.value"
            [disabled]="disabled() || !!choice.disabled"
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
      gap: var(--app-space-s);
    }
    label {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
      min-height: var(--app-touch);
      overflow-wrap: break-word;
    }
    label:has(:disabled) {
      color: var(--app-text-soft);
    }
  `,
})
export class RadioChoiceComponent<T extends string> {
  readonly label = input.required<string>();
  readonly choices = input.required<readonly (Choice<T> & { readonly disabled?: boolean })[]>();
  /**
   * A plain string, not `T`: a value that matches none of the choices is allowed and checks no
   * button.
   */
  readonly value = input.required<string>();
  readonly disabled = input(false);
  /** Number of choices in a row. By default all of them stand in one row. */
  readonly inARow = input<number>();
  readonly chosen = output<T>();

  /**
   * Four choices with `inARow` 2 give `repeat(2, …)`, so two rows of two; without `inARow` they
   * give four columns.
   */
  protected readonly columns = computed(
    () => `repeat(${this.inARow() ?? this.choices().length}, minmax(min-content, 1fr))`,
  );
  /**
   * Radio buttons of one name exclude each other, so two components sharing a name would uncheck
   * each other's choice. The first instance gets `radio-choice-0`, the next `radio-choice-1`.
   */
  protected readonly group = `radio-choice-${groups++}`;
}
