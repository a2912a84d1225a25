import { PropertyDraft, PropertyFile } from '@core/codec/property-file';
import { GardenGroup } from '../groups/garden-groups';

/** A daily time slot: all its settings as the machine keeps them, known to the app or not. */
export type TimeSlot = PropertyFile;

export function startTimeOf(slot: TimeSlot): string {
  return slot.get('start_time') ?? '';
}

/** An irrigation strategy as it is edited. */
export interface StrategyEdit {
  readonly schema_name: string;
  /** From Monday. */
  readonly week_checkbox: readonly boolean[];
  /** Runs every so many days in place of on weekdays. */
  readonly cbx_break_days: boolean;
  readonly break_days: string;
  readonly grid_schema_series_data: readonly TimeSlot[];
  readonly groupButton: readonly GardenGroup[];
}

export const NO_DAYS: readonly boolean[] = Array(7).fill(false);
export const ALL_DAYS: readonly boolean[] = Array(7).fill(true);

export const EMPTY_STRATEGY: StrategyEdit = {
  schema_name: '',
  week_checkbox: NO_DAYS,
  cbx_break_days: false,
  break_days: '',
  grid_schema_series_data: [],
  groupButton: [],
};

/** A line of the strategy list; its place is the strategy's number in the file. */
interface StrategyRow {
  readonly id: string;
  readonly name: string;
}

export function readStrategies(schema: PropertyFile): StrategyRow[] {
  return numbersOf(schema).map((number) => ({
    id: schema.get(`schema.${number}.id`) ?? '',
    name: schema.get(`schema.${number}.name`) ?? '',
  }));
}

function numbersOf(schema: PropertyFile): number[] {
  return Array.from({ length: schema.count('schema.') }, (_, i) => i + 1);
}

/** The ids of the groups that follow a strategy. */
function boundIds(schema: PropertyFile, number: number): string[] {
  const list = `schema.${number}.groups.` as const;
  return Array.from(
    { length: schema.count(list) },
    (_, i) => schema.get(`${list}${i + 1}.id`) ?? '',
  );
}

/** The ids of all groups that strategies water. */
export function boundGroups(schema: PropertyFile): string[] {
  return numbersOf(schema).flatMap((number) => boundIds(schema, number));
}

const isSameId = (a: string, b: string) =>
  a !== '' && b !== '' && (a === b || Number(a) === Number(b));

/** The strategy that waters a group. */
export function strategyOfGroup(schema: PropertyFile, groupId: string): number | undefined {
  return numbersOf(schema)
    .reverse()
    .find((number) => boundIds(schema, number).some((id) => isSameId(id, groupId)));
}

export function readStrategy(
  schema: PropertyFile,
  number: number,
  groups: readonly GardenGroup[],
): StrategyEdit {
  const { name = '' } = readStrategies(schema)[number - 1] ?? {};
  const days = `schema.${number}.bytime.` as const;
  const repeatDays = schema.get(`${days}repeat_days`) || '0';
  const repeats = repeatDays !== '0';
  const week = schema.get(`${days}week`) ?? '';
  return {
    schema_name: name,
    week_checkbox: repeats || week.length !== 7 ? NO_DAYS : [...week].map((day) => day === '1'),
    cbx_break_days: repeats,
    break_days: repeats ? repeatDays : '',
    grid_schema_series_data: Array.from({ length: schema.count(`${days}series.`) }, (_, i) =>
      schema.block(`${days}series.${i + 1}.`),
    ),
    groupButton: boundIds(schema, number).flatMap((id) =>
      groups.filter((group) => isSameId(group.id, id)),
    ),
  };
}

/** Replaces the slot that starts at the same time; the others keep the order of the day. */
export function withSlot(slots: readonly TimeSlot[], slot: TimeSlot): TimeSlot[] {
  const others = [...slots];
  const same = slots.findIndex((one) => startTimeOf(one) === startTimeOf(slot));
  others.splice(same < 0 ? slots.length : same, 1, slot);
  return others.sort((a, b) => startTimeOf(a).localeCompare(startTimeOf(b)));
}

/** Whether the strategy has days to run on: chosen ones, or every so many. */
export function hasDays({ cbx_break_days, break_days, week_checkbox }: StrategyEdit): boolean {
  return cbx_break_days ? /^0*[1-9]\d{0,3}$/.test(break_days.trim()) : week_checkbox.includes(true);
}

/** A group can follow one strategy only. Names the first that follows another one. */
export function boundElsewhere(
  schema: PropertyFile,
  { schema_name, groupButton }: StrategyEdit,
): { group: string; strategy: string } | undefined {
  const own = placeOfStrategy(schema, schema_name);
  for (const group of groupButton) {
    for (const number of numbersOf(schema)) {
      if (number === own || !boundIds(schema, number).some((id) => isSameId(id, group.id)))
        continue;
      return { group: group.name, strategy: schema.get(`schema.${number}.name`) ?? '' };
    }
  }
  return undefined;
}

/** A strategy is known by its name: one with a new name is a new strategy at the end. */
export function placeOfStrategy(schema: PropertyFile, name: string): number {
  const names = readStrategies(schema).map((strategy) => strategy.name);
  return (names.includes(name) ? names.lastIndexOf(name) : names.length) + 1;
}

export function writeStrategy(draft: PropertyDraft, edit: StrategyEdit): void {
  const number = placeOfStrategy(draft, edit.schema_name);
  const block = `schema.${number}.` as const;
  if (number > draft.count('schema.')) draft.addItem('schema.');
  draft.set(`${block}id`, number);
  draft.set(`${block}name`, edit.schema_name);
  draft.set(`${block}irri_mode`, 'bytime');
  const week = edit.week_checkbox.map((day) => (day ? '1' : '0')).join('');
  draft.set(`${block}bytime.week`, week);
  draft.set(`${block}bytime.repeat_days`, edit.cbx_break_days ? edit.break_days : 0);
  draft.set(`${block}bytime.series.size`, edit.grid_schema_series_data.length);
  edit.grid_schema_series_data.forEach((slot, i) => {
    draft.setBlock(`${block}bytime.series.${i + 1}.`, slot);
    draft.set(`${block}bytime.series.${i + 1}.id`, i + 1);
  });
  draft.set(`${block}groups.size`, edit.groupButton.length);
  edit.groupButton.forEach(({ id }, i) => draft.set(`${block}groups.${i + 1}.id`, id));
}

/** The strategies behind it move up and take their new places as numbers. */
export function removeStrategy(draft: PropertyDraft, number: number): void {
  draft.removeItem('schema.', number);
  for (const later of numbersOf(draft).slice(number - 1)) draft.set(`schema.${later}.id`, later);
}

/** A strategy that was counted but never written has no name: it goes. The others' ids are their places. */
export function closeGaps(draft: PropertyDraft): void {
  for (const number of numbersOf(draft).reverse()) {
    if (draft.get(`schema.${number}.name`) === undefined) removeStrategy(draft, number);
  }
  for (const number of numbersOf(draft)) draft.set(`schema.${number}.id`, number);
}
