/**
 * A controller reports its 32 relays in two banks of 16 bits, and not in the order of their names. Each entry is
 * the place of the bit's relay among the names.
 */
const BANK_NAMES = {
  relayBank: [0, 1, 15, 16, 4, 5, 6, 13, 14, 11, 12, 2, 3, 9, 10, 7],
  waterBank: [22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 17, 18, 8, 19, 20, 21],
} as const;

export interface RelayBanks {
  /** Sixteen characters, "1" for a relay that is on. */
  relayBank: string;
  waterBank: string;
}

/** The 32 relays in the order of their names. */
export function relaysByName(banks: RelayBanks): boolean[] {
  const relays: boolean[] = Array(32).fill(false);
  for (const bank of ['relayBank', 'waterBank'] as const) {
    BANK_NAMES[bank].forEach((name, bit) => (relays[name] = banks[bank][bit] === '1'));
  }
  return relays;
}

/** For each curtain the relay that moves it forward; the relay after it moves the curtain back. */
export const CURTAIN_RELAYS = [9, 11, 13, 15, 17, 19, 22, 24, 26, 28, 30] as const;

/** The curtain that belongs to each motor number, as messages use them. */
export const CURTAIN_OF_MOTOR: Readonly<Record<string, number>> = {
  '0': 1,
  '1': 0,
  '2': 3,
  '3': 4,
  '4': 2,
  '5': 5,
  '6': 6,
  '7': 7,
  '8': 8,
  '9': 9,
  a: 10,
};
