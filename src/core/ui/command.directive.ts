import { Directive, computed, input, signal } from '@angular/core';
import { delay } from '../delay';
import { SECOND_TAP_MS, isSecondTap, isStrayTap } from './stray-tap';

/**
 * One tap, one command: `<ion-button [appCommand]="save">`. The second tap of a double one does nothing, and
 * neither does any further one while the command that was started is under way, if it gives a promise.
 */
@Directive({
  selector: '[appCommand]',
  host: { '(click)': 'tap($event)', '[class.held]': 'isHeld()' },
})
export class CommandDirective {
  readonly command = input.required<() => unknown>({ alias: 'appCommand' });
  /** For a button that changes its meaning: "stop" does not wait until "start" has ended. */
  readonly meaning = input<string>();
  /** Moving a line up is tapped many times in a row. */
  readonly isRepeated = input(false);

  private readonly isResting = signal(false);
  private readonly underWay = signal<readonly (string | undefined)[]>([]);
  protected readonly isHeld = computed(
    () => this.isResting() || this.underWay().includes(this.meaning()),
  );

  protected tap(event: MouseEvent): void {
    const meaning = this.meaning();
    if (this.underWay().includes(meaning)) return;
    if (this.isRepeated() ? isStrayTap(event, meaning) : isSecondTap(event, meaning)) return;
    if (!this.isRepeated()) void this.rest();
    void this.run(meaning);
  }

  private async rest(): Promise<void> {
    this.isResting.set(true);
    await delay(SECOND_TAP_MS);
    this.isResting.set(false);
  }

  private async run(meaning: string | undefined): Promise<void> {
    const work = this.command()();
    if (!(work instanceof Promise)) return;
    this.underWay.update((all) => [...all, meaning]);
    try {
      await work;
    } finally {
      this.underWay.update((all) => all.filter((one) => one !== meaning));
    }
  }
}
