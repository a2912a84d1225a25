import { PropertyDraft, PropertyFile } from '@core/codec/property-file';
import { Choice } from '@core/ui/choice.component';
import { placeOf } from '../place-of';

export const SENSOR_KINDS = [
  'temp',
  'humi',
  'lux',
  'co2',
  'gndtemp',
  'gndhumi',
  'gndec',
  'gndsalt',
] as const;
export type SensorKind = (typeof SENSOR_KINDS)[number];

/** The radiation sensor goes with its group, though no control shows it. */
const GROUP_SENSORS = [...SENSOR_KINDS, 'radi'] as const;
type GroupSensors = Readonly<Record<(typeof GROUP_SENSORS)[number], string>>;

/** An irrigation group as it is edited. */
export interface GroupEdit {
  readonly group_name: string;
  readonly iot: GroupSensors;
  readonly motherItem: string;
  /** By board and index, "1_3". */
  readonly allIncludeValves: readonly string[];
}

export const EMPTY_GROUP: GroupEdit = {
  group_name: '',
  iot: sensors(() => ''),
  motherItem: '0',
  allIncludeValves: [],
};

function sensors(value: (sensor: keyof GroupSensors) => string): GroupSensors {
  return Object.fromEntries(GROUP_SENSORS.map((sensor) => [sensor, value(sensor)])) as GroupSensors;
}

/** An irrigation group as other pages name it. Its id stays the same while others come and go. */
export interface GardenGroup {
  readonly id: string;
  readonly name: string;
}

/** By their places in the file. */
export function readGroups(garden: PropertyFile): GardenGroup[] {
  return Array.from({ length: garden.count('group.') }, (_, i) => ({
    id: garden.get(`group.${i + 1}.id`) ?? '',
    name: garden.get(`group.${i + 1}.name`) ?? '',
  }));
}

export function readGroup(garden: PropertyFile, place: number): GroupEdit {
  const group = garden.block(`group.${place}.`);
  return {
    group_name: group.get('name') ?? '',
    iot: sensors((sensor) => group.get(sensor) ?? '0'),
    motherItem: group.get('mother_group') || '0',
    allIncludeValves: valvesOf(group),
  };
}

function valvesOf(group: PropertyFile): string[] {
  const valves = Array.from(
    { length: group.count('switch.') },
    (_, i) => `${group.get(`switch.${i + 1}.board`)}_${group.get(`switch.${i + 1}.index`)}`,
  );
  return [...new Set(valves)];
}

/** The place that a group of this name takes, see `placeOf`. */
export function placeOfName(garden: PropertyFile, name: string, opened = 0): number {
  const names = readGroups(garden).map((group) => group.name);
  return placeOf(names, name, opened - 1) + 1;
}

/** A new group gets its id with `withGroupIds`. */
export function writeGroup(draft: PropertyDraft, place: number, edit: GroupEdit): void {
  const block = `group.${place}.` as const;
  if (place > draft.count('group.')) draft.addItem('group.');
  draft.set(`${block}common_switch.size`, 0);
  draft.set(`${block}id`, draft.get(`${block}id`) ?? '');
  draft.set(`${block}mother_group`, edit.motherItem);
  draft.set(`${block}name`, edit.group_name);
  for (const sensor of GROUP_SENSORS) draft.set(block + sensor, edit.iot[sensor]);
  edit.allIncludeValves.forEach((valve, i) => {
    const [board = '', index = ''] = valve.split('_');
    draft.set(`${block}switch.${i + 1}.board`, board);
    draft.set(`${block}switch.${i + 1}.index`, index);
  });
  draft.set(`${block}switch.size`, edit.allIncludeValves.length);
}

/**
 * Gives an id to each group that has none. One that is in use must never come to mean another group: a
 * strategy would water it. `boundIds` are those that strategies name, also of groups that are no more.
 */
export function withGroupIds(garden: PropertyFile, boundIds: readonly string[]): PropertyFile {
  return garden.edit((draft) =>
    readGroups(garden).forEach(({ id }, i) => {
      if (id) return;
      const ids = [...readGroups(draft).map((group) => group.id), ...boundIds];
      draft.set(`group.${i + 1}.id`, Math.max(0, ...ids.map((one) => Number(one) || 0)) + 1);
    }),
  );
}

/** Valves whose name begins so serve any number of groups, such as the main valve. */
export function isShared(name: string): boolean {
  return name.startsWith('*');
}

export interface NamedValve {
  readonly key: string;
  readonly name: string;
}

/**
 * The valves that can still join the edited group: all others belong to a group of their own. Those
 * that were taken out on this page are free at once.
 */
export function offeredValves(
  valves: readonly NamedValve[],
  takenOut: readonly string[],
  garden: PropertyFile,
  edit: GroupEdit,
): NamedValve[] {
  const taken = new Set(
    readGroups(garden).flatMap((_, i) => valvesOf(garden.block(`group.${i + 1}.`))),
  );
  return valves.filter(
    ({ key, name }) =>
      !edit.allIncludeValves.includes(key) &&
      (isShared(name) || takenOut.includes(key) || !taken.has(key)),
  );
}

/** Names the first of these valves that is in another group, and that group. */
export function heldElsewhere(
  garden: PropertyFile,
  group: string,
  valves: readonly string[],
): { valve: string; group: string } | undefined {
  const others = readGroups(garden).flatMap(({ name }, i) =>
    name === group
      ? []
      : valvesOf(garden.block(`group.${i + 1}.`)).map((valve) => ({ valve, name })),
  );
  const held = others.find(({ valve }) => valves.includes(valve));
  return held && { valve: held.valve, group: held.name };
}

/** The sensors of one kind, by the variables that groups keep. */
export function sensorChoices(sensorFile: PropertyFile, kind: SensorKind): Choice[] {
  return Array.from({ length: sensorFile.count(`${kind}.`) }, (_, i) => ({
    value: sensorFile.get(`${kind}.${i}.var`) ?? '',
    text: sensorFile.get(`${kind}.${i}.name`) ?? '',
  }));
}
