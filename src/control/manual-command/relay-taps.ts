import { CommandOrder } from '@core/command-order';
import { Relay, RelayStates, withRelay } from '@core/outputs/relays';

/** What a user wants of one relay. All others are somebody else's matter, and stay as they are. */
export interface Tap {
  readonly relay: Relay;
  readonly on: boolean;
}

export function withTaps(states: RelayStates, taps: readonly Tap[]): RelayStates {
  return taps.reduce((tapped, { relay, on }) => withRelay(tapped, relay, on), states);
}

/** What is tapped in one zone under manual control. All that waits goes in one message. */
export class RelayTaps {
  private waiting: readonly Tap[] = [];
  /** Older messages do not hold it: one that comes in late would undo it. */
  accepted: readonly Tap[] = [];

  add(taps: readonly Tap[]): void {
    this.waiting = [...this.waiting, ...taps];
  }

  /** They are not sent yet, neither by themselves nor with others. */
  awaits(taps: readonly Tap[]): boolean {
    return taps.some((tap) => this.waiting.includes(tap));
  }

  drop(taps: readonly Tap[]): void {
    this.waiting = this.waiting.filter((tap) => !taps.includes(tap));
  }

  async send<T>(send: (taps: readonly Tap[]) => Promise<T>): Promise<T> {
    const taps = this.waiting;
    this.waiting = [];
    const answer = await send(taps);
    this.accepted = [...this.accepted, ...taps];
    return answer;
  }

  clear(): void {
    this.waiting = this.accepted = [];
  }
}

const all = new WeakMap<CommandOrder, RelayTaps>();

/** They outlive their page, as the commands do. */
export function tapsOf(order: CommandOrder): RelayTaps {
  const taps = all.get(order) ?? new RelayTaps();
  all.set(order, taps);
  return taps;
}
