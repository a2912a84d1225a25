import { Component, computed, input, model } from '@angular/core';
import { TextSection, textsOf } from '../i18n/language';
import { DeviceSwitchCode, isSwitchedOn, orderFor, withOrder } from '../outputs/device-switch-code';
import { isOutOfUse, nameAt } from '../outputs/names';
import { OUTPUTS, Output, isCurtain } from '../outputs/outputs';
import { POSITION_CODES, positionPercent } from '../outputs/position-code';
import { ChoiceComponent } from './choice.component';

const texts = {
  not_control: ['不控制', 'not control'],
} as const satisfies TextSection;

/** The outputs that rules, constraints and plans can set. */
const RULE_OUTPUTS = OUTPUTS.filter((output) => isCurtain(output) || !output.tasksOnly);

/**
 * Sets what the outputs of a controller shall do, with a checkbox for each switch and a position for each
 * curtain. The component edits one switch code, in which all other outputs stay as they are.
 */
@Component({
  selector: 'app-output-selector',
  imports: [ChoiceComponent],
  templateUrl: './output-selector.component.html',
  styleUrl: './output-selector.component.scss',
})
export class OutputSelectorComponent {
  readonly code = model.required<DeviceSwitchCode>();
  /** The controller's device names. */
  readonly names = input.required<readonly string[]>();
  /** Text behind the name of each curtain. */
  readonly suffix = input('');
  /** The outputs to show, such as the switches alone. */
  readonly outputs = input<readonly Output[]>(RULE_OUTPUTS);

  protected readonly positions = POSITION_CODES.map((code) => {
    const percent = positionPercent(code);
    return {
      value: code,
      text: percent === undefined ? textsOf(texts).not_control : `${percent}%`,
    };
  });

  private readonly controls = computed(() =>
    this.outputs().map((output) => {
      const name = nameAt(this.names(), output.nameIndex);
      return { output, name, isLocked: isOutOfUse(output, this.names()) };
    }),
  );
  protected readonly switches = computed(() =>
    this.controls().filter(({ output }) => !isCurtain(output)),
  );
  protected readonly curtains = computed(() =>
    this.controls().filter(({ output }) => isCurtain(output)),
  );

  protected readonly isSwitchedOn = isSwitchedOn;
  protected readonly orderFor = orderFor;

  protected order(output: Output, order: Parameters<typeof withOrder>[2]): void {
    this.code.update((code) => withOrder(code, output, order));
  }
}
