import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { textsOf } from '../i18n/language';
import { CommandDirective } from './command.directive';
import { deviceWork } from './device-work.texts';

/**
 * A large button that sends a command. While `busy` is set, the button shows that the command is under way and
 * takes no taps, unless it `interrupts`.
 */
@Component({
  selector: 'app-command-button',
  imports: [CommandDirective, IonButton, IonSpinner],
  template: `
    <ion-button
      [size]="outlined() ? 'default' : 'large'"
      expand="block"
      [fill]="outlined() ? 'outline' : 'solid'"
      [color]="color()"
      [disabled]="disabled()"
      [attr.aria-busy]="busy()"
      [appCommand]="press"
    >
      <span class="label">
        {{ label() }}
        @if (busy()) {
          <small role="status">{{ uis.underWay }}</small>
        }
      </span>
      @if (busy()) {
        <ion-spinner name="crescent" slot="end" aria-hidden="true" />
      }
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    .label {
      display: grid;
      gap: var(--app-space-xs);
      align-content: center;
      /* Room for the second line: nothing below may move under a finger. */
      min-height: calc(
        var(--app-font-large) + var(--app-font-small) + var(--app-space-xs) + 2 * var(--app-space-s)
      );
      padding-block: var(--app-space-s);
    }
    small {
      font-size: var(--app-font-small);
    }
  `,
})
export class CommandButtonComponent {
  readonly label = input.required<string>();
  readonly color = input<'primary' | 'danger'>('primary');
  /** Set for a command that is not the page's main one. */
  readonly outlined = input(false);
  readonly busy = input(false);
  /** Whether the button can be tapped while busy, because it stops what is under way. */
  readonly interrupts = input(false);
  readonly disabled = input(false);
  readonly pressed = output();

  protected readonly uis = textsOf(deviceWork);

  protected readonly press = () => {
    if ((!this.busy() || this.interrupts()) && !this.disabled()) this.pressed.emit();
  };
}
