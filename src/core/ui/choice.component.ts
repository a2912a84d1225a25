import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { common } from '../i18n/common';
import { textsOf } from '../i18n/language';

export interface Choice<T extends string = string> {
  readonly value: T;
  readonly text: string;
}

/**
 * One of several values, picked in a dialog. A value that is not among them shows as none. It opens only when
 * there is something to choose: the dialog keeps the choices that it was opened with.
 */
@Component({
  selector: 'app-choice',
  imports: [IonSelect, IonSelectOption],
  template: `
    <ion-select
      interface="alert"
      justify="space-between"
      [labelPlacement]="stacked() ? 'stacked' : 'start'"
      [name]="name()"
      [placeholder]="choices().length ? placeholder() : uis.none"
      [interfaceOptions]="{ header: heading() ?? label() }"
      [okText]="uis.OK"
      [cancelText]="uis.cancel"
      [value]="value()"
      [disabled]="disabled() || choices().length === 0"
      (ionChange)="chosen.emit($event.detail.value)"
    >
      <!-- As an attribute it would be cut instead of broken. -->
      <span slot="label">{{ label() }}</span>
      <!-- The select shows a renamed choice only when it is another element. -->
      @for (choice of drawn(); track choice.value + choice.text) {
        <ion-select-option [value]="choice.value">{{ choice.text }}</ion-select-option>
      }
    </ion-select>
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    ion-select {
      min-height: var(--app-touch);
      border-bottom: 1px solid var(--app-line);
    }
    ion-select::part(label),
    ion-select::part(text) {
      max-width: none;
      white-space: normal;
    }
    [slot='label'] {
      white-space: normal;
      overflow-wrap: anywhere;
    }
    /* A long label breaks, the value beside it stays whole. */
    .select-label-placement-start::part(container) {
      flex: none;
      max-width: 60%;
    }
    .select-label-placement-start::part(text) {
      text-align: end;
    }
    .select-label-placement-stacked {
      min-height: var(--app-touch-large);
      padding: var(--app-space-xs) var(--app-space-s);
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius);
      background: var(--app-ground);
    }
    .select-label-placement-stacked::part(label) {
      color: var(--app-text-soft);
      font-size: var(--app-font-small);
      transform: none;
    }
  `,
})
export class ChoiceComponent<T extends string> {
  readonly label = input.required<string>();
  readonly choices = input.required<readonly Choice<T>[]>();
  readonly value = input.required<string>();
  readonly name = input('');
  /** Of the dialog, where the label is not enough. */
  readonly heading = input<string>();
  /** While none is chosen. */
  readonly placeholder = input('');
  readonly stacked = input(false);
  readonly disabled = input(false);
  readonly chosen = output<T>();

  protected readonly uis = textsOf(common);
  private readonly wasOpened = signal(false);
  /** A page has a dozen choices of a dozen values each: all of them at once take a slow phone a second. */
  protected readonly drawn = computed(() =>
    this.wasOpened()
      ? this.choices()
      : this.choices().filter((choice) => choice.value === this.value()),
  );

  constructor() {
    const view = inject(ChangeDetectorRef);
    const element: HTMLElement = inject(ElementRef).nativeElement;
    // The dialog takes what stands there when the tap reaches the select.
    const draw = () => {
      this.wasOpened.set(true);
      view.detectChanges();
    };
    element.addEventListener('click', draw, { capture: true, once: true });
  }
}
