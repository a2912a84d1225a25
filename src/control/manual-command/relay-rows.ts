import { RELAYS, Relay, RelayId, RelayStates, relayOf, withRelay } from '@core/outputs/relays';

/** As on the controller's own panel; the two directions of a motor stand side by side. */
const ROWS: readonly (readonly [RelayId, RelayId])[] = [
  ['fan_1', 'fan_2'],
  ['loop_fan_1', 'add_wet'],
  ['inner_light', 'co2'],
  ['water_curtain_1', 'loop_fan_2'],
  ['water_curtain_2', 'loop_fan_3'],
  ['out_net_forward', 'out_net_backoff'],
  ['in_net_forward', 'in_net_backoff'],
  ['inner_warm_on', 'inner_warm_off'],
  ['top_curtain_on', 'top_curtain_off'],
  ['side_curtain_on', 'side_curtain_off'],
  ['side3_forward', 'side3_backward'],
  ['extnet1_forward', 'extnet1_backward'],
  ['extnet2_forward', 'extnet2_backward'],
  ['ext1', 'ext2'],
  ['ext3', 'ext4'],
  ['ext5', 'ext6'],
];

export const RELAY_ROWS: readonly (readonly Relay[])[] = ROWS.map((row) => row.map(relayOf));

/**
 * The last ten relays drive curtains on some sites and watering valves, named so, on others. Valves belong
 * to the watering programme. What a relay without a name would move, nobody at the switch can tell.
 */
export function isHandOperated({ nameIndex }: Relay, names: readonly string[]): boolean {
  const name = names[nameIndex]?.trim() ?? '';
  return name !== '' && !(nameIndex >= 22 && name.includes('浇水'));
}

/** All other relays are shown off, and are off from a start on. */
export function handOperatedOnly(states: RelayStates, names: readonly string[]): RelayStates {
  return RELAYS.filter((relay) => !isHandOperated(relay, names)).reduce(
    (left, relay) => withRelay(left, relay, false),
    states,
  );
}
