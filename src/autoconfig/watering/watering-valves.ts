import { nameAt } from '@core/outputs/names';

export interface WateringValve {
  /** 1 to 10 */
  readonly number: number;
  readonly name: string;
  /** On some sites the same relays drive motors: those are no valves. */
  readonly isValve: boolean;
}

const FIRST_RELAY = 22;

/** The ten relays that can open watering valves. */
export function wateringValves(relayNames: readonly string[]): WateringValve[] {
  return Array.from({ length: 10 }, (_, i) => ({
    number: i + 1,
    name: nameAt(relayNames, FIRST_RELAY + i),
    isValve: !!relayNames[FIRST_RELAY + i]?.includes('浇水'),
  }));
}
