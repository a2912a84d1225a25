/**
 * The 32 relays of a greenhouse zone. Messages carry their states as two banks of sixteen characters
 * whose order is the wiring's, not that of the relays' names.
 */

export type RelayBank = 'switcher' | 'water';

/** Sixteen characters, "1" for a relay that is on. */
type SwitchStateString = string;

/** Which relays are on, by bank and bit. */
export type RelayStates = Readonly<Record<RelayBank, readonly boolean[]>>;

/** In the order of the bits. `partner` is the bit that drives the same motor the other way. */
const BANKS = {
  switcher: [
    { id: 'fan_1', nameIndex: 0 },
    { id: 'fan_2', nameIndex: 1 },
    { id: 'side_curtain_on', nameIndex: 15, partner: 3 },
    { id: 'side_curtain_off', nameIndex: 16, partner: 2 },
    { id: 'water_curtain_1', nameIndex: 4 },
    { id: 'water_curtain_2', nameIndex: 5 },
    { id: 'add_wet', nameIndex: 6 },
    { id: 'inner_warm_on', nameIndex: 13, partner: 8 },
    { id: 'inner_warm_off', nameIndex: 14, partner: 7 },
    { id: 'in_net_forward', nameIndex: 11, partner: 10 },
    { id: 'in_net_backoff', nameIndex: 12, partner: 9 },
    { id: 'loop_fan_1', nameIndex: 2 },
    { id: 'loop_fan_2', nameIndex: 3 },
    { id: 'out_net_forward', nameIndex: 9, partner: 14 },
    { id: 'out_net_backoff', nameIndex: 10, partner: 13 },
    { id: 'inner_light', nameIndex: 7 },
  ],
  water: [
    { id: 'extnet1_forward', nameIndex: 22, partner: 1 },
    { id: 'extnet1_backward', nameIndex: 23, partner: 0 },
    { id: 'extnet2_forward', nameIndex: 24, partner: 3 },
    { id: 'extnet2_backward', nameIndex: 25, partner: 2 },
    { id: 'ext1', nameIndex: 26 },
    { id: 'ext2', nameIndex: 27 },
    { id: 'ext3', nameIndex: 28 },
    { id: 'ext4', nameIndex: 29 },
    { id: 'ext5', nameIndex: 30 },
    { id: 'ext6', nameIndex: 31 },
    { id: 'top_curtain_on', nameIndex: 17, partner: 11 },
    { id: 'top_curtain_off', nameIndex: 18, partner: 10 },
    { id: 'co2', nameIndex: 8 },
    { id: 'side3_forward', nameIndex: 19, partner: 14 },
    { id: 'side3_backward', nameIndex: 20, partner: 13 },
    { id: 'loop_fan_3', nameIndex: 21 },
  ],
} as const satisfies Record<
  RelayBank,
  readonly { id: string; nameIndex: number; partner?: number }[]
>;

export type RelayId = (typeof BANKS)[RelayBank][number]['id'];

export interface Relay {
  readonly id: RelayId;
  readonly bank: RelayBank;
  readonly bit: number;
  /** Place of its name among the controller's relay names, from 0. */
  readonly nameIndex: number;
  readonly partner?: number;
  /** Address of its state among the variables that screens show. */
  readonly memoryKey: string;
}

const MEMORY: Record<RelayBank, string> = { switcher: '8.48', water: '8.49' };

/** First the switcher bank, then the water bank, each in the order of its bits. */
export const RELAYS: readonly Relay[] = (['switcher', 'water'] as const).flatMap((bank) =>
  BANKS[bank].map((relay, bit) => ({ ...relay, bank, bit, memoryKey: `${MEMORY[bank]}.${bit}` })),
);

const byId = new Map(RELAYS.map((relay) => [relay.id, relay]));

export function relayOf(id: RelayId): Relay {
  return byId.get(id)!;
}

export const ALL_RELAYS_OFF: RelayStates = {
  switcher: Array<boolean>(16).fill(false),
  water: Array<boolean>(16).fill(false),
};

/** Reads the states of one bank. Relays that a short or damaged text does not tell of stay as they were. */
export function readSwitchStates(
  text: SwitchStateString,
  before: readonly boolean[],
): readonly boolean[] {
  return before.map((on, bit) => (text[bit] === '1' ? true : text[bit] === '0' ? false : on));
}

export function switchStateString(states: readonly boolean[]): SwitchStateString {
  return Array.from({ length: 16 }, (_, bit) => (states[bit] ? '1' : '0')).join('');
}

/** Both directions of a motor at once would burn it: switching one on switches its partner off. */
export function withRelay(
  states: RelayStates,
  { bank, bit, partner }: Relay,
  on: boolean,
): RelayStates {
  const changed = states[bank].map((state, other) =>
    other === bit ? on : other === partner && on ? false : state,
  );
  return { ...states, [bank]: changed };
}
