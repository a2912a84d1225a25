/*
 * Shows the current choice on a button and opens a radio dialog to change it. The inputs flow into
 * `shown` for the button's text; a click runs `choose`, which hands the same inputs to the
 * presenter's `pick` and emits the answer. The component never changes `value` itself, so the
 * button shows a new choice only once the parent has passed it back in.
 */
import { Component, DestroyRef, computed, inject, input, output } from '@angular/core';
import { common } from '../i18n/common';
import { textsOf } from '../i18n/language';
import { AlertToastPresenter } from './alert-toast-presenter';

/**
 * `T` carries the parent's own union of values through to `chosen`, so that the answer needs no
 * cast there.
 */
export interface Choice<T extends string = string> {
  readonly value: T;
  readonly text: string;
}

/**
 * Lets the user pick one of several values in a dialog. A value that is not among the choices shows the
 * placeholder, and without choices the button is disabled.
 *
 * Pages have a dozen of these: a plain button is drawn in a tenth of the time that the library's own select
 * takes.
 */
@Component({
  selector: 'app-choice',
  host: { '[class.stacked]': 'stacked()' },
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [name]="name()"
      [disabled]="disabled() || choices().length === 0"
      (click)="choose()"
    >
      <span class="label">{{ label() }}</span>
      <span class="value">{{ shown() }}</span>
    </button>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 0 var(--app-space-s);
      width: 100%;
      padding: var(--app-space-xs) 0;
      border-bottom: 1px solid var(--app-line);
      border-radius: 0;
      text-align: start;
    }
    span {
      min-width: 0;
      overflow-wrap: anywhere;
    }
    /* A long label breaks, the value beside it stays whole. */
    .value {
      flex: none;
      display: flex;
      align-items: center;
      max-width: 60%;
      text-align: end;
    }
    .value::after {
      content: '';
      flex: none;
      margin-inline-start: var(--app-space-s);
      border: 5px solid transparent;
      border-top-color: var(--app-text-soft);
      border-bottom-width: 0;
    }
    :host(.stacked) {
      button {
        flex-wrap: wrap;
        min-height: var(--app-touch-large);
        padding: var(--app-space-xs) var(--app-space-s);
        border: 1px solid var(--app-edge);
        border-radius: var(--app-radius);
        background: var(--app-ground);
      }
      .label {
        flex: 1 0 100%;
        color: var(--app-text-soft);
        font-size: var(--app-font-small);
      }
      .value {
        flex: 1;
        gap: var(--app-space-s);
        max-width: none;
        text-align: start;
      }
      /* The arrow stands at the end of the line, also while no value stands before it. */
      .value::after {
        margin-inline-start: auto;
      }
    }
  `,
})
export class ChoiceComponent<T extends string> {
  private readonly message = inject(AlertToastPresenter);

  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice<T>[]>();
  /**
   * A plain string and not `T`, so that a parent can pass a value that none of the choices has.
   */
  readonly value = input.required<string>();
  readonly name = input('');
  /** Heading of the dialog, where the label is not enough. */
  readonly heading = input<string>();
  /** Text shown while no value is chosen. */
  readonly placeholder = input('');
  readonly stacked = input(false);
  readonly disabled = input(false);
  readonly chosen = output<T>();

  private readonly uis = textsOf(common);
  /**
   * Empty choices win over the placeholder. With the choices 1 = "A" and 2 = "B", the value "2"
   * shows "B" and "7" shows the placeholder; an empty `text` that matches stays empty, as `??`
   * only replaces a missing one.
   */
  protected readonly shown = computed(() => {
    if (this.choices().length === 0) return this.uis.none;
    return this.choices().find(({ value }) => value === this.value())?.text ?? this.placeholder();
  });
  private isOpen = false;
  /**
   * Ties an open dialog to the life of this component: the abort makes `pick` dismiss it and
   * resolve to undefined, so nothing is emitted from a destroyed component.
   */
  private readonly gone = new AbortController();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.gone.abort());
  }

  protected async choose(): Promise<void> {
    // The dialog is created asynchronously, so a second click can arrive before it covers the
    // button and would open another one.
    if (this.isOpen) return;
    this.isOpen = true;
    const heading = this.heading() ?? this.label();
    const value = await this.message.pick(heading, this.choices(), this.value(), this.gone.signal);
    this.isOpen = false;
    // Compared with the value as it is now, not as it was when the dialog opened. Picking "2"
    // while "2" is still set emits nothing, and neither does a cancel.
    if (value !== undefined && value !== this.value()) this.chosen.emit(value);
  }
}
