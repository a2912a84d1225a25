import { Component, computed, input, output } from '@angular/core';
import { numberKeys } from './keyboard';

/** A field for one typed value, mostly a number with its unit. Checking the value is up to the page. */
@Component({
  selector: 'app-input-field',
  // Styles select password fields by this attribute, which a bound input does not set by itself.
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
  /** Whether the value may be negative, which decides the phone's keyboard. By default only a temperature may. */
  readonly signed = input<boolean>();
  readonly placeholder = input('');
  readonly disabled = input(false);
  /**
   * What is wrong with the value, shown in red below the field. '' reserves the line, so that nothing moves
   * when a message appears.
   */
  readonly fault = input<string>();
  /**
   * Longest text that can be entered. Pasted text is cut to it, which would change a number: no valid value may
   * be longer.
   */
  readonly maxLength = input<number>();
  /** Removes everything but digits from what is typed. 'dotted' keeps dots, too. */
  readonly digitsOnly = input<boolean | 'dotted'>(false);
  /** Makes this a password field. The value tells the browser's password manager which password it is. */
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
