import { Component, computed, input, output } from '@angular/core';
import { CURTAINS, Curtain } from '../outputs/outputs';
import { hasName, nameAt } from '../outputs/names';
import { ChoiceComponent } from './choice.component';

/**
 * Lets the user pick a curtain by the controller's name for it. Nobody can tell what a curtain without a name
 * would move, so such a curtain is only listed if it was chosen before. The value is the curtain's number, or
 * whatever `key` returns for the curtain.
 */
@Component({
  selector: 'app-curtain-choice',
  imports: [ChoiceComponent],
  template: `
    <app-choice
      [label]="label()"
      [placeholder]="placeholder()"
      [choices]="choices()"
      [value]="value()"
      (chosen)="chosen.emit($event)"
    />
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
})
export class CurtainChoiceComponent {
  readonly label = input.required<string>();
  /** The controller's device names. */
  readonly names = input.required<readonly string[]>();
  readonly value = input.required<string>();
  readonly key = input((curtain: Curtain): string | number => curtain.number);
  /** The curtains to choose from. */
  readonly curtains = input<readonly Curtain[]>(CURTAINS);
  /** Text shown while no curtain is chosen. */
  readonly placeholder = input('');
  readonly chosen = output<string>();

  protected readonly choices = computed(() =>
    this.curtains()
      .map((curtain) => ({
        value: String(this.key()(curtain)),
        text: nameAt(this.names(), curtain.nameIndex),
        isNamed: hasName(this.names(), curtain.nameIndex),
      }))
      .filter(({ value, isNamed }) => isNamed || value === this.value()),
  );
}
