import { Directive, input, signal } from '@angular/core';
import { delay } from '../delay';
import { SECOND_TAP_MS, isSecondTap, isStrayTap } from './stray-tap';

/**
 * Runs a command at a tap, and only once at a double tap: `<ion-button [appCommand]="save">`. Whether a later
 * tap still has something to do is decided by those who know the command: a device's `CommandOrder`, or the
 * page whose save is under way.
 */
@Directive({
  selector: '[appCommand]',
  host: { '(click)': 'tap($event)', '[class.held]': 'isHeld()' },
})
export class CommandDirective {
  readonly command = input.required<() => unknown>({ alias: 'appCommand' });
  /** The button's text, for a command that may be tapped many times in a row, such as moving a line up. */
  readonly repeats = input<string>();

  protected readonly isHeld = signal(false);

  protected tap(event: MouseEvent): void {
    const repeated = this.repeats();
    if (repeated === undefined ? isSecondTap(event) : isStrayTap(event, repeated)) return;
    if (repeated === undefined) void this.rest();
    this.command()();
  }

  private async rest(): Promise<void> {
    this.isHeld.set(true);
    await delay(SECOND_TAP_MS);
    this.isHeld.set(false);
  }
}
