import { Directive, input, signal } from '@angular/core';
import { delay } from '../delay';
import { SECOND_TAP_MS, isSecondTap, isStrayTap } from './stray-tap';

/**
 * A double tap counts once: `<ion-button [appCommand]="save">`. Whether a later tap has something to do is for
 * those to say who know what it is about: a device's `CommandOrder`, or a save that is under way.
 */
@Directive({
  selector: '[appCommand]',
  host: { '(click)': 'tap($event)', '[class.held]': 'isHeld()' },
})
export class CommandDirective {
  readonly command = input.required<() => unknown>({ alias: 'appCommand' });
  /** What it does, where many of them may be tapped in a row, such as moving a line up. */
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
