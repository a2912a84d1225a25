import { Output, SWITCH_OUTPUTS } from './outputs';
import { PositionCode } from './position-code';

/**
 * What the outputs of a controller shall do, one character for each of 32: "1" or "0" for those that are
 * on or off, a position code for curtains. Edits leave the places without a control as they are.
 */
export type DeviceSwitchCode = string;

/** Everything off, every curtain left alone. */
export const EMPTY_SWITCH_CODE: DeviceSwitchCode = '00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000';

const SWITCHED = new Set(
  SWITCH_OUTPUTS.filter((output) => !output.tasksOnly).map((output) => output.position),
);

/** A stored code as a whole one: what is missing is as in the empty code, a switch is on or off. */
export function readSwitchCode(text = ''): DeviceSwitchCode {
  return Array.from(EMPTY_SWITCH_CODE, (unset, position) => {
    const order = text[position] ?? unset;
    return SWITCHED.has(position) && order !== '1' ? '0' : order;
  }).join('');
}

/** The character of one output. */
export function orderFor(code: DeviceSwitchCode, { position }: Output): string {
  return code[position] ?? '';
}

export function isSwitchedOn(code: DeviceSwitchCode, output: Output): boolean {
  return orderFor(code, output) === '1';
}

/** The code with another order for one output: on or off for a switch, a position for a curtain. */
export function withOrder(
  code: DeviceSwitchCode,
  { position }: Output,
  order: boolean | PositionCode,
): DeviceSwitchCode {
  const character = typeof order === 'string' ? order : order ? '1' : '0';
  return code.slice(0, position) + character + code.slice(position + 1);
}
