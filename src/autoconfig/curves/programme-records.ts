import { ConfigReader } from '../store/config-store';
import { itemNumbers } from '../list-items';
import { PLANS } from './hot-cool-plan';

/** A curtain and how it ventilates. Pages show no more of it, and keep all that it holds. */
export interface CurtainSet {
  readonly setId: number;
  readonly name?: string;
  /** Minutes */
  readonly actionDelay?: number | null;
}

export interface ProgrammePlan {
  readonly id: number;
  readonly name: string;
  readonly active?: boolean;
  readonly sets?: readonly CurtainSet[];
}

/** How the programme's own lists are numbered, and `returnIndex` with them. */
export type ListKind = 0 | 1 | 2;
/** How the configuration tells its plans apart: cooling, keep-warm, ventilation. */
type PlanKind = '0' | '1' | '2';

export const VENTILATION: ListKind = 2;

export const LISTS = [
  { key: 'planInsulation', kind: '1' },
  { key: 'planCool', kind: '0' },
  { key: 'planWindow', kind: '2' },
] as const satisfies readonly { key: string; kind: PlanKind }[];

export type PlanLists = readonly (readonly ProgrammePlan[])[];

const builtIn = (id: number, sets?: readonly string[]): ProgrammePlan => ({
  ...{ id, name: `方案${id}`, active: false },
  ...(sets && { sets: sets.map((name, i) => ({ setId: i + 1, name, actionDelay: 1 })) }),
});

/** What a standard controller's programme begins with. */
export const BUILT_IN: PlanLists = [
  [builtIn(1), builtIn(2), builtIn(3)],
  [builtIn(1)],
  [builtIn(1, ['天窗1', '天窗2', '天窗3']), builtIn(2, ['幕布1', '幕布2', '幕布3'])],
];

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function isPlanList(value: unknown): value is readonly ProgrammePlan[] {
  return Array.isArray(value) && value.every(isRecord);
}

/** The controller's plans of one kind. */
export function plansOfKind(config: ConfigReader, kind: PlanKind): ProgrammePlan[] {
  return itemNumbers(config, PLANS)
    .filter((number) => config.get(`${PLANS}${number}.isWarm`) === kind)
    .map((id) => ({ id, name: config.get(`${PLANS}${id}.name`) ?? '' }));
}

export function setsOf(plan: { readonly sets?: unknown } | undefined): readonly CurtainSet[] {
  return Array.isArray(plan?.sets)
    ? plan.sets.filter((set): set is CurtainSet => isRecord(set))
    : [];
}

/** Both lists count their plans from 1, so that the number alone does not tell. */
export function isSamePlan(one: ProgrammePlan, other: ProgrammePlan | undefined): boolean {
  return one.id === other?.id && one.name === other.name;
}

/** Takes in a plan that was composed: a revised one replaces itself, and is given back as `revised`. */
export function withComposed(
  list: readonly ProgrammePlan[],
  record: Record<string, unknown>,
): { list: readonly ProgrammePlan[]; revised?: ProgrammePlan } {
  if (!record['id']) {
    const added = { ...record, active: false, id: nextNumber(list.map(({ id }) => id)) };
    return { list: [...list, added as unknown as ProgrammePlan] };
  }
  const revised = record as unknown as ProgrammePlan;
  return list.some(hasIdOf(revised)) ? { list: withPlan(list, revised), revised } : { list };
}

/** In place of the plan with its number, or at the end. */
export function withPlan(
  list: readonly ProgrammePlan[],
  plan: ProgrammePlan,
): readonly ProgrammePlan[] {
  const isIt = hasIdOf(plan);
  return list.some(isIt) ? list.map((one) => (isIt(one) ? plan : one)) : [...list, plan];
}

/** Other programs may give the number as a text. */
function hasIdOf({ id }: ProgrammePlan) {
  return (other: ProgrammePlan) => String(other.id) === String(id);
}

/** Rows can be moved: the last one need not bear the highest number. */
export function nextNumber(used: readonly unknown[]): number {
  return Math.max(0, ...used.map((number) => Number(number) || 0)) + 1;
}

/** The set trades places with the one beside it; at the ends, and without it, nothing happens. */
export function moveSet(sets: readonly CurtainSet[], index: number, by: 1 | -1) {
  const [set, other] = [sets[index], sets[index + by]];
  if (!set || !other) return sets;
  const moved = [...sets];
  moved[index] = other;
  moved[index + by] = set;
  return moved;
}
