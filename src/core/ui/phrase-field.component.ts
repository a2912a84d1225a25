import { Component, computed, input, output } from '@angular/core';
import { numberKeys } from './keyboard';

/** A number inside a phrase, such as "高于 25 ℃,拉开幕布". */
@Component({
  selector: 'app-phrase-field',
  template: `
    <label>
      @if (before()) {
        <span>{{ before() }}</span>
      }
      <input
        #field
        [inputMode]="keys()"
        autocomplete="off"
        [attr.aria-label]="name()"
        [attr.maxlength]="maxLength()"
        [placeholder]="placeholder()"
        [value]="value()"
        (input)="typed.emit(field.value)"
      />
      {{ after() }}
    </label>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    label {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
    }
    input {
      flex: none;
      width: 4.5em;
      font-size: var(--app-font-large);
    }
  `,
})
export class PhraseFieldComponent {
  readonly value = input.required<string>();
  readonly before = input('');
  readonly after = input('');
  /** Label for screen readers, where the phrase itself is not clear enough. */
  readonly name = input<string>();
  readonly placeholder = input('');
  /** Whether the value may be negative, which decides the phone's keyboard. By default only a temperature may. */
  readonly signed = input<boolean>();
  /** Longest text that can be entered. Only for whole numbers: -10.5 cut short would be another number. */
  readonly maxLength = input<number>();
  readonly typed = output<string>();

  protected readonly keys = computed(() => numberKeys(this.after(), this.signed()));
}
