/**
 * Which of a controller's relays its automatic control leaves alone in one zone: one character for each,
 * "1" for a relay that is left to the hand.
 */
const RELAY_COUNT = 32;

export function disabledRelaysPath(zone: string): string {
  return `config/auto/disable_${zone}.properties`;
}

/** A relay that the file does not reach stays under automatic control. */
export function readDisabledRelays(flags: string): readonly boolean[] {
  return Array.from({ length: RELAY_COUNT }, (_, relay) => flags[relay] === '1');
}

/** The switches turned since `before`, turned in what the controller has now. */
export function withTurned(
  present: readonly boolean[],
  before: readonly boolean[],
  edited: readonly boolean[],
): readonly boolean[] {
  return present.map((now, relay) => (edited[relay] === before[relay] ? now : edited[relay]!));
}

export function disabledRelaysText(disabled: readonly boolean[]): string {
  return disabled.map((isDisabled) => (isDisabled ? '1' : '0')).join('') + '#$';
}
