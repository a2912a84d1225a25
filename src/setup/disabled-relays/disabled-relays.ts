/**
 * Which of a controller's relays its automatic control leaves alone in one zone: one character for each,
 * "1" for a relay that is left to the hand.
 */
export const RELAY_COUNT = 32;

export function disabledRelaysPath(zone: string): string {
  return `config/auto/disable_${zone}.properties`;
}

/** A relay that the file does not reach stays under automatic control. */
export function readDisabledRelays(flags: string): readonly boolean[] {
  return Array.from({ length: RELAY_COUNT }, (_, relay) => flags[relay] === '1');
}

export function disabledRelaysText(disabled: readonly boolean[]): string {
  return disabled.map((isDisabled) => (isDisabled ? '1' : '0')).join('') + '#$';
}
