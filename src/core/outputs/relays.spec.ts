/*
 * Pins the relay table and the rules for changing relay states. The table tests come first,
 * because the later ones find a relay's partner by bank and bit and rely on that link being
 * mutual. States start from all relays off and are compared as a whole or as bank texts, so a side
 * effect on another relay shows up.
 */
import { expect, test } from 'vitest';
import {
  ALL_RELAYS_OFF,
  RELAYS,
  RelayBank,
  readSwitchStates,
  relayOf,
  switchStateString,
  withRelay,
} from './relays';

const names = (bank: RelayBank) =>
  RELAYS.filter((relay) => relay.bank === bank).map((relay) => relay.nameIndex);

test('the banks follow the wiring, not the names', () => {
  expect(names('switcher')).toEqual([0, 1, 15, 16, 4, 5, 6, 13, 14, 11, 12, 2, 3, 9, 10, 7]);
  expect(names('water')).toEqual([22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 17, 18, 8, 19, 20, 21]);
  expect(relayOf('co2')).toMatchObject({ bank: 'water', bit: 12, memoryKey: '8.49.12' });
});

test('the two directions of a motor are partners of each other', () => {
  const pairs = RELAYS.filter((relay) => relay.partner !== undefined);
  // Four motors in each bank, with two relays for each motor.
  expect(pairs).toHaveLength(16);
  for (const relay of pairs) {
    const partner = RELAYS.find(({ bank, bit }) => bank === relay.bank && bit === relay.partner)!;
    expect(partner.partner).toBe(relay.bit);
    expect(Math.abs(partner.nameIndex - relay.nameIndex)).toBe(1);
  }
});

test('a relay and its partner are never both on', () => {
  for (const relay of RELAYS.filter(({ partner }) => partner !== undefined)) {
    const partner = RELAYS.find(({ bank, bit }) => bank === relay.bank && bit === relay.partner)!;
    const forward = withRelay(ALL_RELAYS_OFF, relay, true);
    expect(withRelay(forward, partner, true)).toEqual(withRelay(ALL_RELAYS_OFF, partner, true));
    // Only switching on clears the partner; switching an idle direction off must not stop the
    // running one.
    expect(withRelay(forward, partner, false)).toEqual(forward);
  }
});

test('a motor stops no other: pairs live within their bank', () => {
  // Both relays are bit 10, each in its own bank, so a mix-up of banks would show.
  const net = withRelay(ALL_RELAYS_OFF, relayOf('in_net_backoff'), true);
  const both = withRelay(net, relayOf('top_curtain_on'), true);
  expect(switchStateString(both.switcher)).toBe('0000000000100000');
  expect(switchStateString(both.water)).toBe('0000000000100000');
});

test('a short or damaged text leaves the other relays as they were', () => {
  const before = readSwitchStates('0100000000000001', ALL_RELAYS_OFF.switcher);
  // Bit 1 keeps its "1" because a space tells nothing, and bits 4 to 15 keep theirs because the
  // text ends.
  expect(switchStateString(readSwitchStates('1 01', before))).toBe('1101000000000001');
});
