/*
 * Reports on a machine's irrigation groups and changes their state. Names, valves and parameters
 * come from gardenGroups, the changing part from groupState under the same id, so the start time
 * that '457' sets is the one '455' and '456' show. Each request is read to its end before the
 * machine is consulted or changed.
 */
import type { Handlers } from '../exchange';
import { STILL_CLIMATE } from '../state/climate';
import { type Machine, endGroupJob, gardenGroups, groupState, valveKey } from '../state/machine';
import { PackedReader, short, sized } from '../wire';

/** Returns "05-12 08:30" for "20240512 08:30:00". */
function shortMoment(moment: string): string {
  // An empty moment is returned empty; without the test it would come out as a lone dash and
  // space.
  return moment && `${moment.slice(4, 6)}-${moment.slice(6, 8)} ${moment.slice(9, 14)}`;
}

/**
 * Hands back the reader as well, because '457' has one more field to read. The caller must
 * therefore call end itself.
 */
function readGroup(message: string) {
  const request = new PackedReader(message.slice(3));
  request.sized(2);
  return { id: request.sized(1), request };
}

/** The state of irrigation groups; the garden file lists their names and valves. */
export const groupMessages: Handlers<Machine> = {
  '455': (machine, { message }) => {
    const { id, request } = readGroup(message);
    request.end();
    const group = gardenGroups(machine).find((one) => one.id === id);
    if (!group) return 'S45501';
    const { state, lastStart, lastEnd, current } = groupState(machine, id);
    const { temperature, humidity, light, wind, co2 } = STILL_CLIMATE;
    // Each entry is the valve's board and index followed by 1 if its key is in the open set,
    // otherwise 0.
    const switches = group.valves.map(
      (valve) => short(valve.board, valve.index) + (machine.open.has(valveKey(valve)) ? '1' : '0'),
    );
    return (
      `S45500${state}` +
      short(temperature, humidity, light, wind) +
      '0' +
      short(co2, 12000, 345, 312, 3550, 3400) +
      sized(2, shortMoment(lastStart)) +
      sized(2, shortMoment(lastEnd)) +
      sized(2, current) +
      short(switches.length) +
      switches.join('')
    );
  },

  '456': (machine, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.end();
    // The last start goes out in full here, while '455' shortens it.
    const groups = gardenGroups(machine).map((group) => {
      const { state, lastStart } = groupState(machine, group.id);
      return (
        short(group.id) +
        sized(2, group.name) +
        state +
        sized(2, lastStart) +
        short(group.interface) +
        group.parameters.map((value) => sized(3, value)).join('')
      );
    });
    // The flag after the count concerns the machine's run as a whole, not a single group.
    return (
      'S45600' + sized(3, '') + short(groups.length) + (machine.run ? '1' : '0') + groups.join('')
    );
  },

  '457': (machine, { message }) => {
    const { id, request } = readGroup(message);
    const time = request.sized(2);
    request.end();
    const known = gardenGroups(machine).some((group) => group.id === id);
    // The time must look like "20240512 08:30:00", because shortMoment later cuts it by character
    // positions.
    if (!known || !/^\d{8} \d\d:\d\d:\d\d$/.test(time)) return 'S45701';
    groupState(machine, id).lastStart = time;
    return 'S45700';
  },

  '458': (machine, { message }) => {
    const { id, request } = readGroup(message);
    request.end();
    endGroupJob(machine, id, '0');
    return 'S45800';
  },
};
