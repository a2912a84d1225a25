/*
 * Shows a native checkbox inside its label and hands each change to the parent, which keeps the
 * state.
 */
import { Component, input, output } from '@angular/core';

/** A box to tick, with its text as part of what a finger can hit. */
@Component({
  selector: 'app-tick',
  template: `
    <label>
      <input
        #box
        type="checkbox"
        [name]="name()"
        [checked]="on()"
        [disabled]="disabled()"
        (change)="ticked.emit(box.checked)"
      />
      {{ label() }}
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
      min-height: var(--app-touch);
      overflow-wrap: anywhere;
    }
    label:has(:disabled) {
      color: var(--app-text-soft);
    }
  `,
})
export class TickComponent {
  readonly label = input.required<string>();
  /**
   * A tap changes the native box at once and `ticked` emits its new state. This input follows only
   * when the parent passes the state back.
   */
  readonly on = input.required<boolean>();
  readonly name = input('');
  readonly disabled = input(false);
  readonly ticked = output<boolean>();
}
