import { Component, computed, input, output } from '@angular/core';
import { numberKeys } from './keyboard';

/**
 * One typed value, mostly a number with its unit. It passes on what is typed, whatever that is.
 */
@Component({
  selector: 'app-input-field',
  // For styles, also where it is bound.
  host: { '[attr.secret]': 'secret()' },
  template: `
    <label>
      {{ label() }}
      <span>
        <input
          #field
          [name]="name()"
          [type]="secret() ? 'password' : 'text'"
          [inputMode]="keys()"
          [autocomplete]="secret() ?? 'off'"
          [attr.maxlength]="maxLength()"
          [placeholder]="placeholder()"
          [value]="value()"
          [disabled]="disabled()"
          [attr.aria-invalid]="!!fault()"
          (input)="pass(field)"
        />
        {{ unit() }}
      </span>
    </label>
    @if (fault() !== undefined) {
      <small role="status">{{ fault() }}</small>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    label {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--app-space-xs);
      color: var(--app-text-soft);
    }
    span {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
    }
    input {
      flex: 1;
      /* Five digits beside the longest unit */
      min-width: min(90px, 55%);
      font-size: var(--app-font-large);
    }
    input::placeholder {
      font-size: var(--app-font);
    }
    input:placeholder-shown {
      text-overflow: ellipsis;
    }
    input[aria-invalid='true'] {
      border-color: var(--app-trouble);
    }
    small {
      display: block;
      min-height: 1.5em;
      color: var(--app-trouble);
      font-size: var(--app-font-small);
    }
  `,
})
export class InputFieldComponent {
  readonly label = input.required<string>();
  readonly value = input.required<string>();
  readonly name = input('');
  readonly mode = input<'decimal' | 'text'>('decimal');
  readonly unit = input('');
  /** Whether it may be below zero, where the unit does not tell. */
  readonly signed = input<boolean>();
  readonly placeholder = input('');
  readonly disabled = input(false);
  /** What is wrong with the value, in red below it; '' keeps the line free, so that nothing jumps. */
  readonly fault = input<string>();
  /** Of a number that is pasted, no more than that is left: for those that are never so long. */
  readonly maxLength = input<number>();
  /** Takes nothing but the digits 0 to 9, and dots where they are 'dotted'. */
  readonly digitsOnly = input<boolean | 'dotted'>(false);
  /** A password: hidden, and which one it is for the browser's own keeper of passwords. */
  readonly secret = input<'current-password' | 'new-password'>();
  readonly typed = output<string>();

  protected readonly keys = computed(() =>
    this.mode() === 'decimal' ? numberKeys(this.unit(), this.signed()) : this.mode(),
  );

  protected pass(field: HTMLInputElement): void {
    const digits = this.digitsOnly();
    if (digits) {
      field.value = field.value.replace(digits === 'dotted' ? /[^0-9.]/g : /[^0-9]/g, '');
    }
    this.typed.emit(field.value);
  }
}
