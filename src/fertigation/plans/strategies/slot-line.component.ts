/*
 * Shows one line of the slot form: a tick box if the line has a box, plain text otherwise, then an
 * entry field for each value. A tick goes through withTap, which may change other boxes too, while
 * typed text replaces just its own field. Both end in the edit model, which passes the new slot to
 * the parent.
 */
import { Component, input, model } from '@angular/core';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { TickComponent } from '@core/ui/tick.component';
import { Field, SlotEdit, withTap } from './slot-edit';
import { SlotLine } from './slot-lines';

/** One setting of the time slot in the editor. */
@Component({
  selector: 'app-slot-line',
  imports: [PhraseFieldComponent, TickComponent],
  template: `
    @let line = this.line();
    @if (line.box; as box) {
      <app-tick [label]="line.text" [on]="edit()[box]" (ticked)="edit.set(withTap(edit(), box))" />
    } @else {
      <span class="text">{{ line.text }}</span>
    }
    @if (line.fields) {
      <div class="fields">
        @for (part of line.fields; track part[0]) {
          <app-phrase-field
            [name]="line.text + ' ' + part[1]"
            [maxLength]="part[0].startsWith('start_') ? 2 : undefined"
            [value]="edit()[part[0]]"
            [after]="part[1]"
            (typed)="type(part[0], $event)"
          />
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 var(--app-space-m);
    }
    app-tick,
    .text {
      flex: 1 1 200px;
    }
    .text {
      display: flex;
      align-items: center;
      min-height: var(--app-touch);
    }
    .fields {
      display: flex;
      flex: 2 1 240px;
      flex-wrap: wrap;
      gap: var(--app-space-s) var(--app-space-m);
      padding-block: var(--app-space-xs);
    }
  `,
})
export class SlotLineComponent {
  readonly line = input.required<SlotLine>();
  readonly edit = model.required<SlotEdit>();

  /**
   * A template reaches class members but not imports, so the function is made a member.
   */
  protected readonly withTap = withTap;

  protected type(field: Field, text: string): void {
    // Copies the slot, since the signal reports a change only for a new object. The text stays as
    // typed; slotOf converts it later.
    this.edit.update((edit) => ({ ...edit, [field]: text }));
  }
}
