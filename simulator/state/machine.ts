import { addSeconds, dayStart, momentText, timeText } from '../dates';
import { MACHINE_FILES } from '../samples/machine-files';
import { readProperties } from '../wire';
import { type Device, newDevice } from './device';
import { type Recycler, letRecyclerWork, newRecycler } from './recycler';

interface Valve {
  board: string;
  index: string;
  name: string;
}

export interface Recipe {
  ec: string;
  ph: string;
  /** 0 acid, 1 alkali, 2 none. */
  phWay: string;
  water: string;
  acid: string;
  /** Shares of the mother liquors A to F. */
  shares: string[];
  motherGroup: string;
}

interface Run {
  /** 1 mixes to an EC, 2 drains, 3 mixes by shares, 5 only opens valves. */
  mode: string;
  milliseconds: number;
  quantity: number;
  valvesPerTurn: number;
  turnStarted: Date;
}

export interface Irrigation {
  valve: string;
  start: string;
  seconds: number;
  litres: number;
  ec: string;
  ph: string;
  manual: boolean;
}

/** The state of an irrigation group; its name and valves are in the garden file. */
interface GroupState {
  /** 0 waiting, 1 queued, 2 running, 3 done, 4 faulty. */
  state: string;
  lastStart: string;
  lastEnd: string;
  current: string;
  ends?: Date;
}

export interface Machine extends Device {
  readonly kind: 'machine';
  run?: Run;
  recipe: Recipe;
  /** Keys of open valves, "1_3". */
  readonly open: Set<string>;
  queue: string[];
  queues: boolean;
  /** Fault codes by slot. */
  faults: Record<number, number>;
  readings: { ec: string; temperature: string; level: string; ph: string };
  readonly groups: Map<string, GroupState>;
  readonly irrigations: Irrigation[];
  readonly recycler: Recycler;
}

export const valveKey = (valve: { board: string; index: string }) =>
  `${valve.board}_${valve.index}`;

const SAMPLE_IRRIGATION: Irrigation = {
  valve: '1_4',
  start: '20240501 10:20:30',
  seconds: 600,
  litres: 120,
  ec: '1500',
  ph: '65',
  manual: false,
};

/** Creates a machine with one group at work, since the given moment or since that of the sample data. */
export function newMachine(series: string, workingSince?: Date): Machine {
  const device = newDevice(series, MACHINE_FILES);
  device.memory.set('2.1', '1520').set('2.5.0', '0');
  return {
    ...device,
    kind: 'machine',
    recipe: {
      ec: '1500',
      ph: '65',
      phWay: '0',
      water: '0',
      acid: '0',
      shares: ['1', '1', '1', '0', '0', '0'],
      motherGroup: '0',
    },
    open: new Set(['1_3']),
    queue: [],
    queues: true,
    faults: {},
    readings: { ec: '1520', temperature: '215', level: '375', ph: '62' },
    groups: new Map([
      [
        '1',
        {
          state: '2',
          lastStart: workingSince ? momentText(workingSince) : '20240512 08:30:00',
          lastEnd: workingSince ? '' : '20240512 08:40:00',
          current: workingSince ? timeText(workingSince) : '08:30:00',
          ends: workingSince && addSeconds(workingSince, 600),
        },
      ],
    ]),
    irrigations: workingSince ? [] : [SAMPLE_IRRIGATION],
    recycler: newRecycler(),
  };
}

/** The valves that are wired to a machine before anybody has named them. */
const UNNAMED_VALVES: Valve[] = [
  { board: '1', index: '3', name: '' },
  { board: '1', index: '4', name: '' },
  { board: '2', index: '5', name: '' },
];

export function valves(machine: Machine): Valve[] {
  const text = machine.files.get('config/garden_ui.properties');
  if (text === undefined) return UNNAMED_VALVES;
  const file = readProperties(text);
  return Array.from({ length: Number(file.get('switch.size') ?? 0) }, (_, place) => ({
    board: file.get(`switch.${place}.board`) ?? '',
    index: file.get(`switch.${place}.index`) ?? '',
    name: file.get(`switch.${place}.name`) ?? '',
  }));
}

function commonValves(machine: Machine): string[] {
  return valves(machine)
    .filter((valve) => valve.name.startsWith('*'))
    .map(valveKey);
}

export function groupState(machine: Machine, id: string): GroupState {
  let group = machine.groups.get(id);
  if (!group) {
    group = { state: '0', lastStart: '', lastEnd: '', current: '' };
    machine.groups.set(id, group);
  }
  return group;
}

interface GardenGroup {
  id: string;
  name: string;
  valves: { board: string; index: string }[];
  interface: string;
  parameters: string[];
}

export function gardenGroups(machine: Machine): GardenGroup[] {
  const file = readProperties(machine.files.get('config/auto/garden.properties') ?? '');
  return Array.from({ length: Number(file.get('group.size') ?? 0) }, (_, place) => {
    const value = (key: string) => file.get(`group.${place + 1}.${key}`) ?? '';
    return {
      id: value('id'),
      name: value('name'),
      valves: Array.from({ length: Number(value('switch.size')) }, (_, valve) => ({
        board: value(`switch.${valve + 1}.board`),
        index: value(`switch.${valve + 1}.index`),
      })),
      interface: value('iot.seq'),
      parameters: [1, 2, 3, 4].map((number) => value(`iot.parameter${number}`)),
    };
  });
}

export function endGroupJob(machine: Machine, id: string, state: string): void {
  const group = gardenGroups(machine).find((one) => one.id === id);
  for (const valve of group?.valves ?? []) machine.open.delete(valveKey(valve));
  Object.assign(groupState(machine, id), { state, ends: undefined });
}

interface ManualCommand extends Omit<Run, 'turnStarted'> {
  recipe: Recipe;
  valves: { board: string; index: string; open: boolean }[];
}

/** Starts a run or changes the current one. */
export function runManually(machine: Machine, command: ManualCommand, now: Date): void {
  const wanted = command.valves.filter((valve) => valve.open).map(valveKey);
  for (const valve of command.valves) if (!valve.open) machine.open.delete(valveKey(valve));
  if (!machine.run && wanted.length === 0 && command.mode === '5') return;
  const { mode, milliseconds, quantity, valvesPerTurn } = command;
  const turnStarted = machine.run?.turnStarted ?? now;
  const starting = machine.run === undefined;
  machine.run = { mode, milliseconds, quantity, valvesPerTurn, turnStarted };
  if (mode === '1' || mode === '3') {
    machine.recipe = command.recipe;
  }
  if (valvesPerTurn === 0) {
    for (const valve of wanted) machine.open.add(valve);
  } else {
    const common = commonValves(machine);
    for (const valve of wanted) {
      if (common.includes(valve)) machine.open.add(valve);
      else if (!machine.open.has(valve) && !machine.queue.includes(valve))
        machine.queue.push(valve);
    }
    if (starting) openNextTurn(machine, now);
  }
  if (mode === '5' && machine.open.size === 0) stopRun(machine, now);
}

/** Common valves stay open; the others change places with the next of the queue. */
function openNextTurn(machine: Machine, now: Date): void {
  const run = machine.run;
  if (!run) return;
  const common = commonValves(machine);
  for (const valve of machine.open) if (!common.includes(valve)) machine.open.delete(valve);
  for (const valve of machine.queue.splice(0, run.valvesPerTurn)) machine.open.add(valve);
  run.turnStarted = now;
}

export function stopRun(machine: Machine, now: Date): void {
  if (machine.run) recordIrrigation(machine, machine.run, now);
  machine.run = undefined;
  machine.open.clear();
  machine.queue = [];
}

function recordIrrigation(machine: Machine, run: Run, now: Date): void {
  const common = commonValves(machine);
  const seconds = Math.round((now.getTime() - run.turnStarted.getTime()) / 1000);
  for (const valve of machine.open) {
    if (common.includes(valve)) continue;
    machine.irrigations.push({
      valve,
      start: momentText(run.turnStarted),
      seconds,
      litres: Math.round(seconds * LITRES_PER_SECOND),
      ec: machine.recipe.ec,
      ph: machine.recipe.ph,
      manual: true,
    });
  }
}

const LITRES_PER_SECOND = 0.2;

function turnSeconds(run: Run): number {
  if (run.milliseconds > 0) return run.milliseconds / 1000;
  return run.quantity > 0 ? run.quantity / LITRES_PER_SECOND : Infinity;
}

/** A turn whose time is over makes room for the next; after the last one the machine stands still. */
export function letMachineWork(machine: Machine, now: Date): void {
  while (machine.run) {
    const end = addSeconds(machine.run.turnStarted, turnSeconds(machine.run));
    if (!(end <= now)) break;
    if (machine.queue.length > 0 && machine.run.valvesPerTurn > 0) {
      recordIrrigation(machine, machine.run, end);
      openNextTurn(machine, end);
    } else stopRun(machine, end);
  }
  for (const [id, group] of machine.groups) {
    if (!group.ends || group.ends > now) continue;
    group.lastEnd = momentText(group.ends);
    endGroupJob(machine, id, '3');
  }
  letRecyclerWork(machine.recycler, now);
}

/** Makes up a history in which every valve waters in the morning and at noon. */
export function pastIrrigations(machine: Machine, first: string, last: string, now: Date) {
  const irrigations: Irrigation[] = [];
  const common = commonValves(machine);
  const end = dayStart(last) ?? now;
  for (
    let day = dayStart(first);
    day && day <= end && day <= now && irrigations.length < 5000;
    day = new Date(day.getFullYear(), day.getMonth(), day.getDate() + 1)
  ) {
    valves(machine).forEach((valve, place) => {
      if (common.includes(valveKey(valve))) return;
      for (const hour of [7, 12]) {
        const start = addSeconds(day!, hour * 3600 + place * 900);
        const seconds = 480 + ((day!.getDate() * 37 + place * 91 + hour) % 240);
        if (addSeconds(start, seconds) > now) continue;
        irrigations.push({
          valve: valveKey(valve),
          start: momentText(start),
          seconds,
          litres: Math.round(seconds * LITRES_PER_SECOND),
          ec: String(1450 + ((day!.getDate() * 13) % 100)),
          ph: String(60 + (day!.getDate() % 8)),
          manual: false,
        });
      }
    });
  }
  return irrigations;
}
