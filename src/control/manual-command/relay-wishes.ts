import { RELAYS, Relay, RelayId, RelayStates, relayOf, withRelay } from '@core/outputs/relays';

/** What this user wants of single relays. All others are somebody else's matter, and stay as they are. */
export type RelayWishes = Readonly<Partial<Record<RelayId, boolean>>>;

/** Who switches one direction of a motor on wants the other one off, also when it is switched off again. */
export function withWish(wishes: RelayWishes, relay: Relay, on: boolean): RelayWishes {
  const partner = RELAYS.find(({ bank, bit }) => bank === relay.bank && bit === relay.partner);
  return { ...wishes, ...(on && partner ? { [partner.id]: false } : {}), [relay.id]: on };
}

export function withWishes(states: RelayStates, wishes: RelayWishes): RelayStates {
  return Object.entries(wishes).reduce(
    (wished, [id, on]) => withRelay(wished, relayOf(id as RelayId), on),
    states,
  );
}
