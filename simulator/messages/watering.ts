/*
 * Reads and changes the watering jobs that each zone keeps by valve and then by day. Message 013
 * returns either one job or the days that have one, and 014 applies an operation to the same maps.
 * Both pad the valve to two characters and must go on building the key alike, or jobs would not be
 * found again.
 */
import { addDays, dayStart } from '../dates';
import type { Handlers } from '../exchange';
import type { Controller, WateringJob } from '../state/controller';
import { PackedReader, UnreadableMessage, readProperties, sized } from '../wire';
import { findZone } from './zones';

const ADD = '1';
const DELETE = '2';
const POSTPONE = '3';
const COPY = '4';
const CLEAR_LATER = '5';

function readJob(text: string): WateringJob {
  const job = readProperties(text);
  const [start, end] = [job.get('job.1.start'), job.get('job.1.end')];
  if (!start || !end) throw new UnreadableMessage('no watering job');
  // 06:30 becomes 06:30:00, while a time that has seconds stays as it is.
  const withSeconds = (time: string) => (time.length === 5 ? `${time}:00` : time);
  return { start: withSeconds(start), end: withSeconds(end) };
}

/** Jobs of timed watering, one for each valve and day. */
export const wateringMessages: Handlers<Controller> = {
  '013': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const zone = findZone(controller, request.sized(1));
    const valve = request.fix(2).trim().padStart(2, '0');
    const day = request.fix(8);
    request.end();
    const jobs = zone?.jobs.get(valve);
    const job = jobs?.get(day);
    if (job) {
      return 'S013' + sized(6, `job.1.end=${job.end}^job.size=1^job.1.start=${job.start}`);
    }
    // Without a job on that day the reply lists the valve's days in order, or none for an unknown
    // zone or valve.
    return 'S013' + sized(6, [...(jobs?.keys() ?? [])].sort().join(''));
  },

  '014': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    const zone = findZone(controller, request.sized(1));
    const valve = request.fix(2).trim().padStart(2, '0');
    const day = request.fix(8);
    const text = request.sized(4);
    const type = request.fix(1);
    const [period, copies] = [Number(request.sized(1)), Number(request.sized(1))];
    request.end();
    if (!zone || !dayStart(day)) return 'S01401' + sized(4, '没有该分区');
    const jobs = zone.jobs.get(valve) ?? new Map<string, WateringJob>();
    zone.jobs.set(valve, jobs);
    if (type === ADD) jobs.set(day, readJob(text));
    else if (type === DELETE) jobs.delete(day);
    else if (type === POSTPONE) {
      // The moved job is taken from the request, not from the stored one, and replaces whatever
      // the next day held. readJob throws before the delete, so unreadable text leaves the old day
      // in place.
      jobs.set(addDays(day, 1), readJob(text));
      jobs.delete(day);
    } else if (type === COPY) {
      // A period of 7 with 3 copies fills the days 7, 14 and 21 after the given one.
      for (let copy = 1; copy <= copies; copy++)
        jobs.set(addDays(day, copy * period), readJob(text));
    } else if (type === CLEAR_LATER) {
      // Comparing as text follows the calendar for eight-digit days; the given day itself stays.
      for (const later of [...jobs.keys()]) if (later > day) jobs.delete(later);
    } else throw new UnreadableMessage(`operation ${type}`);
    return 'S01400' + sized(4, '');
  },
};
