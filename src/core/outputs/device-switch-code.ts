import { Output, SWITCH_OUTPUTS } from './outputs';
import { PositionCode } from './position-code';

/**
 * What the outputs of a controller shall do, one character for each of 32: "1" or "0" for those that are
 * on or off, a position code for curtains. Places for which the app has no control stay as they are in edits.
 */
export type DeviceSwitchCode = string;

/** Everything off, every curtain left alone. */
export const EMPTY_SWITCH_CODE: DeviceSwitchCode = '00ZZ000Z0ZZ0000ZZZ0000000ZZZ0000';

const SWITCHED = new Set(
  SWITCH_OUTPUTS.filter((output) => !output.tasksOnly).map((output) => output.position),
);

/**
 * Returns a stored code with all 32 characters. Missing ones are taken from the empty code, and a switch with
 * anything but "1" is off. Switches that only tasks use keep what is stored.
 */
export function readSwitchCode(text = ''): DeviceSwitchCode {
  return Array.from(EMPTY_SWITCH_CODE, (unset, position) => {
    const order = text[position] ?? unset;
    return SWITCHED.has(position) && order !== '1' ? '0' : order;
  }).join('');
}

/** Returns the character of one output. */
export function orderFor(code: DeviceSwitchCode, { position }: Output): string {
  return code[position] ?? '';
}

export function isSwitchedOn(code: DeviceSwitchCode, output: Output): boolean {
  return orderFor(code, output) === '1';
}

/** Returns the code with a new order for one output: on or off for a switch, a position for a curtain. */
export function withOrder(
  code: DeviceSwitchCode,
  { position }: Output,
  order: boolean | PositionCode,
): DeviceSwitchCode {
  const character = typeof order === 'string' ? order : order ? '1' : '0';
  return code.slice(0, position) + character + code.slice(position + 1);
}
