/*
 * Draws a button with the role of a switch, whose look follows its inputs alone. A tap passes
 * through `appCommand` to `press`, which emits `pressed` unless a command is still running. The
 * page that listens sends the command and reports back through `busy` and `on`; the component
 * holds no state of its own between the two.
 */
import { Component, input, output } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { textsOf } from '../i18n/language';
import { CommandDirective } from './command.directive';
import { deviceWork } from './device-work.texts';

/**
 * The switch of one output. A tap only emits `pressed`: the switch turns when `on` changes, so that a page can
 * wait until the controller has confirmed the command.
 */
@Component({
  selector: 'app-output-switch',
  imports: [CommandDirective, IonSpinner],
  template: `
    <button
      type="button"
      role="switch"
      [attr.aria-checked]="on()"
      [attr.aria-busy]="busy()"
      [disabled]="disabled()"
      [appCommand]="press"
    >
      <span class="label">
        {{ label() }}
        <span class="state" aria-hidden="true">{{ on() ? onText() : offText() }}</span>
      </span>
      <span class="track" aria-hidden="true">
        @if (busy()) {
          <ion-spinner name="crescent" />
        }
      </span>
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
      gap: var(--app-space-s);
      width: 100%;
      height: 100%;
      min-height: var(--app-touch-large);
      padding: var(--app-space-s) 12px;
      border: 1px solid var(--app-line);
      background: var(--app-surface);
      text-align: start;
    }
    button[aria-checked='true'] {
      border-color: var(--app-edge);
      background: var(--app-raised);
    }
    .label {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    .state {
      display: block;
      color: var(--app-text-soft);
      font-size: var(--app-font-small);
    }
    [aria-checked='true'] .state {
      color: var(--app-on);
    }
    .track {
      position: relative;
      flex: none;
      width: 44px;
      padding: 3px;
      border-radius: 13px;
      background: var(--app-switch-off);
    }
    .track::after {
      content: '';
      display: block;
      width: 20px;
      height: 20px;
      border-radius: 50%;
      background: var(--app-switch-off-knob);
      transition: translate 0.15s;
    }
    [aria-checked='true'] .track {
      background: var(--app-switch-on);
    }
    [aria-checked='true'] .track::after {
      background: var(--app-switch-on-knob);
      translate: 18px;
    }
    /*
     * The spinner lies in the track, beside the knob: anywhere else it would break the label's line and move
     * all below.
     */
    ion-spinner {
      position: absolute;
      right: 3px;
      width: 20px;
      height: 20px;
      color: var(--app-text);
    }
    [aria-checked='true'] ion-spinner {
      right: 21px;
    }
  `,
})
export class OutputSwitchComponent {
  readonly label = input.required<string>();
  /**
   * Sets `aria-checked`, from which the styles take the colours and the place of the knob. Since
   * no local copy is turned ahead of time, a failed command needs no turning back: the page just
   * leaves `on` as it was.
   */
  readonly on = input.required<boolean>();
  /**
   * Shows the spinner and swallows taps, but does not disable the button. When `on` is true the
   * knob moves 18px to the right and the spinner stands 21px from the right edge instead of 3px,
   * so that the two swap sides.
   */
  readonly busy = input(false);
  readonly disabled = input(false);
  readonly pressed = output();

  /**
   * Has to stand above `onText` and `offText`: fields are initialised in their order, and the
   * defaults of both read it.
   */
  private readonly uis = textsOf(deviceWork);
  /** Names of the two states. */
  readonly onText = input<string>(this.uis.on);
  readonly offText = input<string>(this.uis.off);

  /**
   * An arrow function, because the template hands it over as a value for `appCommand` to call; a
   * plain method would lose its `this` on the way.
   */
  protected readonly press = () => {
    if (!this.busy()) this.pressed.emit();
  };
}
