import { addSeconds, dayStart } from '../dates';
import type { Climate } from './climate';
import { type Controller, type Zone, zoneClimateAt } from './controller';
import type { World } from './world';

interface Reading {
  time: Date;
  climate: Climate;
}

const STEP_SECONDS = 15 * 60;
const KEPT_DAYS = 400;

/** The moments of a day at which a device wrote its readings down: none in the future, none too long ago. */
export function readingTimes(world: World, day: string, now: Date): Date[] {
  const start = dayStart(day);
  if (!start) return [];
  if (world.frozen) return [addSeconds(start, (8 * 60 + 15) * 60)];
  if (now.getTime() - start.getTime() > KEPT_DAYS * 86_400_000) return [];
  const times: Date[] = [];
  for (let seconds = 0; seconds < 86_400; seconds += STEP_SECONDS) {
    const time = addSeconds(start, seconds);
    if (time > now) break;
    times.push(time);
  }
  return times;
}

export function readingsOfDay(
  world: World,
  controller: Controller,
  zone: Zone,
  day: string,
  now: Date,
): Reading[] {
  return readingTimes(world, day, now).map((time) => ({
    time,
    climate: world.frozen ? zone.climate : zoneClimateAt(controller, zone, time),
  }));
}
