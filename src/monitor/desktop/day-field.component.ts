/*
 * Shows a day as compact text while a transparent native date input on top takes the clicks and
 * keys. A change writes the input's value to the two-way `day` model, from which the text is
 * derived again.
 */
import { Component, computed, input, model } from '@angular/core';

/** A day to pick, shown as `yyyyMMdd`; its value is `yyyy-MM-dd`. */
@Component({
  selector: 'app-day-field',
  template: `
    <span aria-hidden="true">{{ shown() }}</span>
    <input
      #field
      type="date"
      [attr.aria-label]="label()"
      [value]="day()"
      (change)="day.set(field.value)"
      (click)="field.showPicker()"
    />
  `,
  styles: `
    :host {
      position: relative;
      display: inline-flex;
      align-items: center;
      justify-content: center;
      width: 7em;
      min-height: var(--app-touch);
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius);
      background: var(--app-ground);
    }
    :host(:focus-within) {
      outline: 2px solid var(--app-accent);
    }
    /* The browser writes the day its own way: its field lies unseen over the text. */
    input {
      position: absolute;
      inset: 0;
      width: 100%;
      opacity: 0;
      cursor: pointer;
    }
  `,
})
export class DayFieldComponent {
  /**
   * Becomes an empty string when the user clears the field, so whoever binds it must expect that.
   */
  readonly day = model.required<string>();
  readonly label = input.required<string>();
  /**
   * `2024-10-06` is shown as `20241006`.
   */
  protected readonly shown = computed(() => this.day().replaceAll('-', ''));
}
