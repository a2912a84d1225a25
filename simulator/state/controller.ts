import { type Edition, controllerFiles } from '../samples/controller-files';
import { type Climate, STILL_CLIMATE, climateAt } from './climate';
import { type Device, newDevice } from './device';
import { CURTAIN_RELAYS, type RelayBanks, relaysByName } from './relays';

export const AUTOMATIC = 0;
export const MANUAL = 1;
export const HALF_AUTOMATIC = 2;

export interface WateringJob {
  start: string;
  end: string;
}

/** Settings of a temporary control as messages carry them, in the order of the start command. */
export interface TemporaryControl {
  running: boolean;
  temperature: string;
  humidity: string;
  fan1: string;
  fan2: string;
  wetCurtain1: string;
  wetCurtain2: string;
  nets: string;
  temperatureReturn: string;
  humidityReturn: string;
  circulationFan: string;
  runSeconds: string;
  side: string;
  roof: string;
  keepWarm1: string;
  pauseSeconds: string;
  keepWarm2: string;
  fan3: string;
  extraNets: string;
  spares: string;
}

export interface Zone extends RelayBanks {
  readonly number: string;
  name: string;
  online: boolean;
  mode: number;
  /** Relays that automatic control goes back to. */
  automatic: RelayBanks;
  netsSetUp: string;
  /** Seconds for each of the ten watering relays. */
  wateringTimes: string[];
  /** Percent for each curtain: outer net, inner net, keep-warm, side, roof, keep-warm 2, nets 1 and 2, three spares. */
  positions: number[];
  /** Seconds that each curtain's motor takes from end to end. */
  travel: { forward: number; back: number }[];
  climate: Climate;
  temporary: TemporaryControl;
  ledTitle: string;
  /** Jobs by valve ("01") and day ("20240501"). */
  readonly jobs: Map<string, Map<string, WateringJob>>;
}

/** One air conditioner behind an infrared sender. */
interface Cooler {
  status: string;
  mode: string;
  temperature: string;
  wind: string;
  power: string;
  fault: string;
  faultText: string;
}

export interface Controller extends Device {
  readonly kind: 'controller';
  readonly edition: Edition;
  readonly zones: Zone[];
  readonly coolers: Map<string, Cooler>;
}

const ALL_OFF = '0'.repeat(16);

function newZone(number: string, place: number): Zone {
  const relays = { relayBank: '1' + '0'.repeat(15), waterBank: ALL_OFF };
  return {
    number,
    name: `${number}区`,
    online: true,
    mode: AUTOMATIC,
    ...relays,
    automatic: relays,
    netsSetUp: '0',
    wateringTimes: Array(10).fill('0'),
    positions: [0, 50, 0, 0, 80, 0, 0, 0, 0, 0, 0],
    travel: Array.from({ length: 11 }, () => ({ forward: 230, back: 245 })),
    climate: { ...STILL_CLIMATE, temperature: STILL_CLIMATE.temperature + place * 6 },
    temporary: {
      running: false,
      temperature: '255',
      humidity: '800',
      fan1: '1',
      fan2: '0',
      wetCurtain1: '0',
      wetCurtain2: '0',
      nets: '5A',
      temperatureReturn: '10',
      humidityReturn: '50',
      circulationFan: '1',
      runSeconds: '30',
      side: 'Z',
      roof: 'Z',
      keepWarm1: 'Z',
      pauseSeconds: '60',
      keepWarm2: 'Z',
      fan3: '0',
      extraNets: 'ZZ',
      spares: 'ZZZ',
    },
    ledTitle: '',
    jobs: new Map([['03', new Map([['20240501', { start: '08:00:00', end: '09:30:00' }]])]]),
  };
}

export function newController(
  series: string,
  edition: Edition,
  zones: readonly string[],
): Controller {
  return {
    ...newDevice(series, controllerFiles(edition, zones)),
    kind: 'controller',
    edition,
    zones: zones.map(newZone),
    coolers: new Map([
      ['3', cooler('0', '1', '24', '2', '1')],
      ['5', { ...cooler('2', '0', '0', '0', '0'), fault: '1', faultText: '通讯故障' }],
    ]),
  };
}

export function cooler(
  status: string,
  mode: string,
  temperature: string,
  wind: string,
  power: string,
): Cooler {
  return { status, mode, temperature, wind, power, fault: '0', faultText: '' };
}

function opening(zone: Zone): number {
  const [, , , side = 0, roof = 0] = zone.positions;
  const fans = relaysByName(zone).slice(0, 3).filter(Boolean).length;
  return Math.min(1, (roof + side) / 200 + fans * 0.15);
}

export function zoneClimateAt(controller: Controller, zone: Zone, moment: Date): Climate {
  return climateAt(moment, opening(zone), controller.zones.indexOf(zone));
}

/** Moves the curtains whose relay is on, and lets the climate follow the sun and the open vents. */
export function letTimePass(controller: Controller, now: Date, seconds: number): void {
  for (const zone of controller.zones) {
    const relays = relaysByName(zone);
    // On the pro sample site the last relays are watering valves, not motors.
    const motors = controller.edition === 'pro' ? CURTAIN_RELAYS.slice(0, 6) : CURTAIN_RELAYS;
    motors.forEach((relay, curtain) => {
      const { forward, back } = zone.travel[curtain]!;
      const step =
        (relays[relay] ? seconds / forward : 0) - (relays[relay + 1] ? seconds / back : 0);
      const position = (zone.positions[curtain] ?? 0) + step * 100;
      zone.positions[curtain] = Math.min(100, Math.max(0, position));
    });
    zone.climate = zoneClimateAt(controller, zone, now);
  }
}
