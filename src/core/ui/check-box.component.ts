/*
 * Wraps a native checkbox in its label, so that a tap on the projected words toggles it too. The
 * state enters through `checked` and a user's change leaves through `ticked`.
 */
import { Component, input, output } from '@angular/core';

/** Something that is on or off, with its words as content. */
@Component({
  selector: 'app-check-box',
  template: `
    <label>
      <input
        #box
        type="checkbox"
        [name]="name()"
        [checked]="checked()"
        [disabled]="disabled()"
        (change)="ticked.emit(box.checked)"
      />
      <ng-content />
    </label>
  `,
  styles: `
    :host {
      display: block;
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
export class CheckBoxComponent {
  readonly name = input('');
  /**
   * The parent has to feed a tick back here. Angular writes the box only when this value changes,
   * so leaving it alone does not undo a tick.
   */
  readonly checked = input.required<boolean>();
  readonly disabled = input(false);
  readonly ticked = output<boolean>();
}
