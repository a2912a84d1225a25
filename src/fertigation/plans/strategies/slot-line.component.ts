import { Component, input, model } from '@angular/core';
import { TickComponent } from '@core/ui/tick.component';
import { Field, SlotEdit, withTap } from './slot-edit';
import { SlotLine } from './slot-lines';

/** One setting of the time slot in the editor. */
@Component({
  selector: 'app-slot-line',
  imports: [TickComponent],
  template: `
    @let line = this.line();
    @if (line.box; as box) {
      <app-tick [label]="line.text" [on]="edit()[box]" (ticked)="edit.set(withTap(edit(), box))" />
    } @else {
      <span class="text">{{ line.text }}</span>
    }
    @if (line.fields) {
      <div class="fields" [class.under-box]="line.box">
        @for (part of line.fields; track part[0]) {
          <label>
            <input
              #field
              inputmode="decimal"
              autocomplete="off"
              [attr.aria-label]="line.text + ' ' + part[1]"
              [attr.maxlength]="part[0].startsWith('start_') ? 2 : null"
              [value]="edit()[part[0]]"
              (input)="type(part[0], field.value)"
            />
            {{ part[1] }}
          </label>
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
    .fields {
      display: flex;
      flex: 2 1 240px;
      flex-wrap: wrap;
      gap: var(--app-space-s);
      padding-block: var(--app-space-xs);
    }
    label {
      display: flex;
      flex: 1 1 auto;
      align-items: center;
      gap: var(--app-space-s);
      min-width: 0;
      white-space: nowrap;
    }
    input {
      flex: 1 0 72px;
      width: 72px;
      font-size: var(--app-font-large);
    }
  `,
})
export class SlotLineComponent {
  readonly line = input.required<SlotLine>();
  readonly edit = model.required<SlotEdit>();

  protected readonly withTap = withTap;

  protected type(field: Field, text: string): void {
    this.edit.update((edit) => ({ ...edit, [field]: text }));
  }
}
