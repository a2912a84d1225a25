/*
 * Answers as a fertigation machine: status, valves, queue and history, and the starting and
 * stopping of runs. '412' unpacks a command into a recipe and valve switches and passes it to the
 * run functions; the status and valve messages read the run, the recipe and the open valves from
 * the same machine object. Valves are identified by a key that joins board and index with "_",
 * except in '459' and '460', which use their place in the list, counted from 1.
 */
import type { Exchange, Handlers } from '../exchange';
import {
  type Irrigation,
  type Machine,
  type Recipe,
  pastIrrigations,
  runManually,
  stopRun,
  valveKey,
  valves,
} from '../state/machine';
import { PackedReader, UnreadableMessage, short, sized } from '../wire';

/**
 * The field's value is dropped; what matters is that the message holds this one field and then
 * ends.
 */
function checkUser(message: string): void {
  const request = new PackedReader(message.slice(3));
  request.sized(2);
  request.end();
}

const FAULT_SLOTS = 15;

/** Mixing and draining show in the machine's mode; a run that only opens valves does not. */
function machineMode(machine: Machine): string {
  const mode = machine.run?.mode ?? '0';
  return mode === '5' ? '0' : mode;
}

/**
 * Mode 2 is reported as a mode but is not mixing, so outputs leaves the shares and the acid off
 * during it.
 */
const isMixing = (machine: Machine) => ['1', '3'].includes(machineMode(machine));

function outputs(machine: Machine): string {
  // When nothing is mixed the list is empty, so a to f are undefined and come out as 0.
  const on = isMixing(machine) ? machine.recipe.shares.map((share) => Number(share) > 0) : [];
  const [a, b, c, d, e, f] = on;
  const acid = isMixing(machine) && Number(machine.recipe.acid) > 0;
  // The flags do not follow the order of the shares: f comes second and the acid sits between c
  // and d. Mixing with only a and the acid in use gives "1010010000".
  return [true, f, a, b, c, acid, d, e, false, false].map((flag) => (flag ? '1' : '0')).join('');
}

function status(machine: Machine): string {
  const { readings, recipe } = machine;
  // Fills gaps with 0 so that the field holds 15 entries, however few faults are set.
  const faults = Array.from({ length: FAULT_SLOTS }, (_, slot) => machine.faults[slot] ?? 0);
  const mode = machineMode(machine);
  const [a, b, c, d, e, f] = recipe.shares;
  // Values are told apart by position alone, so a field may not be dropped or moved. The one after
  // the mode holds the water in mode 3 and the EC otherwise, and d, e and f stand apart from a, b
  // and c, behind the mixing flag.
  return [
    'S001',
    readings.ec,
    readings.temperature,
    readings.level,
    readings.ph,
    ...Array(4).fill('0'),
    outputs(machine),
    faults.join('^'),
    mode,
    mode === '3' ? recipe.water : recipe.ec,
    recipe.ph,
    '0',
    a,
    b,
    c,
    recipe.acid,
    ...Array(6).fill('0'),
    isMixing(machine) ? '101' : '000',
    d,
    e,
    f,
    recipe.phWay,
    recipe.motherGroup,
  ].join('|');
}

/**
 * Unpacks a run command, and the order of the reads is the format itself. The number of switches
 * comes near the start, but the switches follow only after the recipe and the amounts, and the
 * remaining shares come after them.
 */
function readRun(message: string) {
  const request = new PackedReader(message.slice(3));
  request.sized(2);
  const running = request.fix(1);
  const size = Number(request.sized(1));
  const mode = request.fix(1);
  const [ec, ph] = [request.sized(1), request.sized(1)];
  const phWay = request.fix(1);
  const [water, a, b, c, acid] = request.list(5, () => request.sized(1));
  const [milliseconds, quantity] = request.list(2, () => Number(request.sized(1)));
  const switches = request.list(size, () => ({
    board: request.sized(1),
    index: request.sized(1),
    open: request.fix(1) === '1',
  }));
  const [d, e, f, motherGroup] = request.list(4, () => request.sized(1));
  const valvesPerTurn = Number(request.sized(1));
  request.end();
  if (!/^[1235]$/.test(mode)) throw new UnreadableMessage(`mode ${mode}`);
  // EC needs at least one digit and nothing else. The pH may be negative or empty, and an empty
  // one becomes "-1" in the recipe.
  if (!/^\d+$/.test(ec) || !/^-?\d*$/.test(ph)) throw new UnreadableMessage(`EC ${ec}, pH ${ph}`);
  // Text that is no number has become NaN by now and is refused here along with fractions.
  if (!Number.isInteger(milliseconds)) throw new UnreadableMessage('no whole milliseconds');
  // Joins the two separate groups into the order a to f on which outputs and status rely.
  const shares = [a!, b!, c!, d!, e!, f!];
  const recipe: Recipe = {
    ec,
    ph: ph || '-1',
    phWay,
    water: water!,
    acid: acid!,
    shares,
    motherGroup: motherGroup!,
  };
  return {
    running: running === '1',
    command: {
      mode,
      recipe,
      milliseconds: milliseconds!,
      quantity: quantity!,
      valves: switches,
      valvesPerTurn,
    },
  };
}

function historyRows(machine: Machine, { message, now, world }: Exchange): string[] {
  const [, , first = '', last = '', type = '', ids = ''] = message.split('^');
  const byMonth = type === '1';
  // A month is widened to days: 202405 becomes 20240501 to 20240531. The 31st also serves shorter
  // months, since the filter below compares days as text.
  const from = first.length === 6 ? `${first}01` : first;
  const to = last.length === 6 ? `${last}31` : last;
  // A frozen world shows only the irrigations recorded on the machine.
  const past = world.frozen ? [] : pastIrrigations(machine, from, to.slice(0, 8), now);
  const all = [...past, ...machine.irrigations];
  const chosen = ids.split('|').filter(Boolean);
  return valves(machine).flatMap((valve, place) => {
    // The same numbers that '459' hands out, so both must go through the valves in the same order.
    const id = String(place + 1);
    if (!chosen.includes(id)) return [];
    // Only the day of the start is compared, so the whole last day is included.
    const rows = all.filter(
      ({ valve: key, start }) =>
        key === valveKey(valve) && start.slice(0, 8) >= from && start.slice(0, 8) <= to,
    );
    return byMonth
      ? monthRows(id, valve.name, rows)
      : rows.map((row) =>
          [
            id,
            valve.name,
            row.start,
            1,
            row.seconds,
            row.litres,
            row.ec,
            row.ph,
            row.manual ? 1 : 0,
          ].join('|'),
        );
  });
}

function monthRows(id: string, name: string, rows: Irrigation[]): string[] {
  // A Map keeps the order of insertion, so the months appear in the order of their first rows.
  const months = new Map<string, Irrigation[]>();
  for (const row of rows) {
    const month = row.start.slice(0, 6);
    months.set(month, [...(months.get(month) ?? []), row]);
  }
  return [...months].map(([month, of]) => {
    const sum = (value: (row: Irrigation) => number) =>
      of.reduce((total, row) => total + value(row), 0);
    // A month exists only once it has a row, so the division is never by zero. EC values of 210
    // and 215 give 212.5, rounded to 213.
    const mean = (value: (row: Irrigation) => number) => Math.round(sum(value) / of.length);
    // The same nine fields as a single irrigation, with the number of irrigations where that row
    // has 1 and the first of the month as its start.
    return [
      id,
      name,
      `${month}01 00:00:00`,
      of.length,
      sum((row) => row.seconds),
      sum((row) => row.litres),
      mean((row) => Number(row.ec)),
      mean((row) => Number(row.ph)),
      0,
    ].join('|');
  });
}

const openFlag = (machine: Machine, key: string) => (machine.open.has(key) ? '1' : '0');

export const machineMessages: Handlers<Machine> = {
  '001': status,

  '002': (machine, { message }) => {
    const [, command, ec, ...shares] = message.split('|');
    if (command !== '99' || !ec || shares.length < 4) return 'S002|99';
    // The recipe stays as it is while mixing, and the reply says so with 1 instead of 0.
    if (isMixing(machine)) return 'S002|1';
    machine.recipe.ec = ec;
    // Replaces the first four shares and leaves the others: 1 to 6 with 9, 8, 7, 6 sent becomes 9,
    // 8, 7, 6, 5, 6.
    machine.recipe.shares.splice(0, 4, ...shares.slice(0, 4));
    return 'S002|0';
  },

  '404': (machine, { message }) => {
    checkUser(message);
    const all = valves(machine);
    const states = all.map(
      (valve) => short(valve.board, valve.index) + openFlag(machine, valveKey(valve)),
    );
    const queue = machine.queue.map((key) => key.replace('_', ',') + '#').join('');
    // A machine with queues sends the "^" even when its queue is empty; one without queues leaves
    // it out.
    return 'S40400' + short(all.length) + states.join('') + (machine.queues ? `^${queue}` : '');
  },

  '406': (machine, { message }) => {
    checkUser(message);
    // Common valves are recognised only by the "*" at the start of their name.
    const common = valves(machine).filter((valve) => valve.name.startsWith('*'));
    const states = common.map(
      (valve) => short(valve.board, valve.index) + openFlag(machine, valveKey(valve)),
    );
    return 'S40600' + short(common.length, 1) + states.join('') + short(1, 2, 3) + '0';
  },

  '411': (machine, { message }) => {
    checkUser(message);
    const run = machine.run;
    return run
      ? 'S411001' + short(run.milliseconds, run.quantity, run.valvesPerTurn)
      : 'S411000' + short(0, 0, 0);
  },

  '412': (machine, { message, now }) => {
    // The message is unpacked in full for a stop as well, so a stop command needs all the fields
    // of a start.
    const { running, command } = readRun(message);
    if (running) runManually(machine, command, now);
    else stopRun(machine, now);
    return 'S41200' + sized(6, '');
  },

  '418': (machine, { message }) => {
    checkUser(message);
    // Valves without a name are left out here, whereas '459' keeps them so that the place numbers
    // stay right.
    const named = valves(machine).filter(({ name }) => name !== '');
    const names = named.map((valve) => `${valveKey(valve)}=${valve.name}`);
    return 'S41800' + sized(6, names.join('|'));
  },

  '419': (machine, { message }) => {
    const [, list = ''] = message.split('^');
    const keys = list
      .split('#')
      .filter(Boolean)
      .map((valve) => valve.replace(',', '_'));
    const known = valves(machine).map(valveKey);
    // One unknown valve refuses the whole list and leaves the old queue in place; an empty list
    // clears the queue.
    if (!machine.queues || keys.some((key) => !known.includes(key))) return 'S41901';
    machine.queue = keys;
    return 'S41900';
  },

  '459': (machine) =>
    'S459' +
    valves(machine)
      .map((valve, place) => `${place + 1}|${valve.name}`)
      .join('^'),

  '460': (machine, exchange) => 'S460' + historyRows(machine, exchange).join('^'),
};
