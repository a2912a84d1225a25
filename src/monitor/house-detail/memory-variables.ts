import { MemoryValues, Scalar, toNumber } from '@core/canvas/screen-file';
import { CURTAINS } from '@core/outputs/outputs';
import { RELAYS } from '@core/outputs/relays';
import { ZoneDetail } from '@core/services/zone-detail';

/**
 * The address of each sensor group's main value, in the order of the groups. The group's single sensors have the
 * addresses behind it.
 */
const GROUP_ADDRESSES = [31, 37, 51, 44, 58, 65, 72, 79];
const SENSORS = 6;

/** Groups that only larger controllers send. */
const EXTRA_GROUPS = [
  { index: 19, address: 138 },
  { index: 20, address: 143 },
];
const EXTRA_SENSORS = 4;

/**
 * Returns the variables that screens show, read from a zone's live state. When a reply lacks the extra groups, their
 * single sensors keep the values from `before`.
 */
export function zoneVariables(detail: ZoneDetail, before: MemoryValues = new Map()): MemoryValues {
  const values = new Map<string, Scalar | undefined>(before);
  for (let i = 0; i < 10; i++) values.set(`1.${i}`, toNumber(detail.values[i]));
  CURTAINS.forEach(({ memoryKey }, i) => values.set(memoryKey, detail.positions[i]));

  const setGroup = (address: number, group: string[] | undefined, sensors: number) => {
    values.set(`1.${address}`, group?.[0]);
    for (let i = 1; i <= sensors; i++) values.set(`1.${address + i}`, group?.[i + 1]);
  };
  // The sixth temperature sensor shares its address with the humidity, which wins by coming later.
  GROUP_ADDRESSES.forEach((address, i) => setGroup(address, detail.groups[i], SENSORS));
  for (const { index, address } of EXTRA_GROUPS) {
    if (detail.groups.length > 20) setGroup(address, detail.groups[index], EXTRA_SENSORS);
    else values.set(`1.${address}`, 0);
  }

  for (const { bank, bit, memoryKey } of RELAYS) {
    const states = detail.relays[bank === 'switcher' ? 0 : 1];
    const state = Number(states?.[bit] ?? 0);
    values.set(memoryKey, state);
    // Screens can also ask for the fed-back state, but controllers send one state for both.
    values.set(memoryKey.replace(/^8/, '9'), state);
  }

  const tenth = (key: string) => toNumber(values.get(key)) / 10;
  values.set('1.22', 100 * vapourPressure(tenth('1.0'), tenth('1.1')));
  values.set('1.23', 100 * vapourPressure(tenth('1.31'), tenth('1.37')));
  values.set('1.24', 100 * vapourPressureDeficit(tenth('1.31'), tenth('1.37')));
  return values;
}

/** Returns kPa for a temperature in °C and a humidity in %. */
function vapourPressureDeficit(temperature: number, humidity: number): number {
  const saturated = 0.61078 * Math.exp((17.27 * temperature) / (temperature + 237.3));
  return saturated - (humidity * saturated) / 100;
}

/** Returns hPa for a temperature in °C and a humidity in %. */
function vapourPressure(temperature: number, humidity: number): number {
  return (humidity / 100) * 6.112 * 10 ** ((7.5 * temperature) / (237.3 + temperature));
}
