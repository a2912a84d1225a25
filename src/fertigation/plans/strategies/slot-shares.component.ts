/*
 * Shows a row of entry fields, one for each share it is given, and writes what is typed into the
 * matching field of the slot. The caller chooses the recipe through the list of shares; the slot
 * itself is a two-way model.
 */
import { Component, input, model } from '@angular/core';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { Field, SlotEdit } from './slot-edit';
import { Share } from './slot-lines';

/** The parts of a recipe: the mother liquors, and water where it has a part of its own. */
@Component({
  selector: 'app-slot-shares',
  imports: [InputFieldComponent],
  template: `
    @for (share of shares(); track share[0]) {
      <app-input-field
        [label]="share[1]"
        [value]="edit()[share[0]]"
        (typed)="type(share[0], $event)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: var(--app-space-s);
      padding-block: var(--app-space-s);
    }
    :host(.with-water) {
      grid-template-columns: repeat(4, minmax(0, 1fr));
    }
  `,
})
export class SlotSharesComponent {
  /**
   * The field name is also the track key of the loop, so a field may appear only once.
   */
  readonly shares = input.required<readonly Share[]>();
  readonly edit = model.required<SlotEdit>();

  protected type(field: Field, text: string): void {
    // A new object is needed for the signal to report the change.
    this.edit.update((edit) => ({ ...edit, [field]: text }));
  }
}
