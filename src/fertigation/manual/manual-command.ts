import { isSendable, parseNumber, toScaled } from '@core/numbers';
import {
  Activity,
  Entry,
  INITIAL_STATE,
  MachineReading,
  ManualState,
  PH_WAYS,
  Valve,
  ValveState,
  ValvesReading,
  holds,
  isSameValve,
  onto,
  shownQueue,
} from './manual-state';

/** What a run is told besides its valves, as it travels. */
export interface RunSettings {
  /** 1 fertilizes towards an EC, 2 drains, 3 fertilizes by shares, 5 only opens valves. */
  readonly mode: '1' | '2' | '3' | '5';
  readonly milliseconds: string;
  readonly quantity: string;
  readonly valvesPerTurn?: string;
  readonly ec?: string;
  readonly ph?: string;
  readonly phWay?: string;
  readonly motherGroup?: string;
  readonly water?: string;
  readonly acid?: string;
  readonly a?: string;
  readonly b?: string;
  readonly c?: string;
  readonly d?: string;
  readonly e?: string;
  readonly f?: string;
}

const SHARES = ['a', 'b', 'c', 'd', 'e', 'f'] as const;

/** Common valves lead the water to all others. */
export const isCommon = (valve: Valve) => valve.name?.startsWith('*') ?? false;

/** An empty field counts as 0, what is no number as none. */
const numberOf = (state: ManualState, entry: Entry) =>
  parseNumber(state.entries[entry].trim() || '0');

/** Why a run cannot start as it is set up */
export function startRefusal(state: ManualState): string | undefined {
  if (!((numberOf(state, 'valvesPerTurn') ?? 0) > 0)) return undefined;
  const queue = shownQueue(state);
  if (numberOf(state, 'seconds') === 0) return '轮灌必须有时间限制';
  if (!state.hasQueue) return '您后台不支持排队，请联系Zelvorn科技更新后台';
  if (queue.length === 0) return '排队模式不允许无开关启动，请选择要开启的开关';
  if (!queue.some(isCommon)) return '排队模式启动必须把公共开关选择完毕';
  return undefined;
}

/** Why this recipe cannot be mixed */
export function recipeRefusal(state: ManualState): string | undefined {
  const isBelow0 = (entry: Entry) => (numberOf(state, entry) ?? 0) < 0;
  if (state.mode === 'adjust') {
    if (isBelow0('ec')) return '目标EC不能小于0';
  } else {
    if ((numberOf(state, 'water') ?? 1) <= 0) return '纯水占比必须大于0';
    if (isBelow0('acid')) return '酸碱占比不能小于0';
  }
  const wrong = SHARES.find(isBelow0);
  return wrong && `${wrong.toUpperCase()}肥占比不能小于0`;
}

/** A machine with a queue opens what is queued; one without is told the state of every valve. */
export function valvesToOpen(state: ManualState): ValveState[] {
  const queue = shownQueue(state);
  if (state.hasQueue) return queue.map((valve) => ({ ...valve, open: true }));
  return state.valves.map((valve) => ({
    ...valve,
    open: valve.open || queue.some((one) => isSameValve(one, valve)),
  }));
}

/** How the run goes on with this activity and what is typed; undefined when a number is wrong. */
export function runSettings(state: ManualState, activity: Activity): RunSettings | undefined {
  const isTimed = state.limit === 'time';
  const quantity = isTimed ? '0' : state.quantity;
  const seconds = readEntries(state, ['seconds']);
  const milliseconds = isTimed || activity === 'valves' ? seconds?.seconds : '0';
  if (milliseconds === undefined) return undefined;
  if (activity === 'drainage') return { mode: '2', milliseconds, quantity };

  const turn = readEntries(state, ['valvesPerTurn']);
  if (!turn) return undefined;
  if (activity === 'valves') {
    return { mode: '5', milliseconds, quantity, ...turn, ec: '0', ph: '0', water: '0' };
  }

  const recipe = readEntries(state, ['ec', 'ph', 'water', 'acid', ...SHARES]);
  return (
    recipe && {
      mode: state.mode === 'adjust' ? '1' : '3',
      milliseconds,
      quantity,
      ...turn,
      ...recipe,
      ph: Number(recipe.ph) > 0 ? recipe.ph : '',
      phWay: String(PH_WAYS.indexOf(state.phWay)),
      motherGroup: state.motherGroup,
    }
  );
}

/** What begins a run or changes the one that goes on */
export type RunChange = 'start' | 'append' | 'fertilizer' | 'drainage';

export interface RunCommand {
  readonly activity: Activity;
  readonly valves: readonly ValveState[];
  readonly settings: RunSettings;
}

/** Why nothing was sent */
export type RunRefusal = 'wrongNumber' | 'endless' | 'changedElsewhere';

export function runCommand(
  state: ManualState,
  change: RunChange,
  activity = state.activity,
): RunCommand | RunRefusal {
  const settings = runSettings(state, activity);
  if (!settings) return 'wrongNumber';
  const isOpening = change === 'start' || change === 'append' || activity !== 'valves';
  if (isOpening && isEndless(settings)) return 'endless';
  const valves = change === 'drainage' ? state.valves : valvesToOpen(state);
  return { activity, valves, settings };
}

/**
 * Closes a valve of the run that is on, and changes nothing else of it. Without a run the machine would take
 * any such command for a new one.
 */
export function closingCommand(valve: Valve, now: MachineReading): RunCommand | RunRefusal {
  const state = onto(now, INITIAL_STATE);
  const isOpen = state.valves.some((one) => one.open && isSameValve(one, valve));
  if (!state.running || !isOpen) return 'changedElsewhere';
  const settings = runSettings(state, state.activity);
  if (!settings) return 'wrongNumber';
  const { milliseconds, quantity, valvesPerTurn } = now.run;
  return {
    activity: state.activity,
    valves: [{ ...valve, open: false }],
    settings: { ...settings, milliseconds, quantity, valvesPerTurn: valvesPerTurn || '0' },
  };
}

/**
 * The queue once the valve has left it, undefined if there is nothing to take out. What was picked joins it,
 * but a valve that has had its turn meanwhile shall not get another.
 */
export function queueWithout(
  valve: Valve,
  picked: readonly Valve[],
  { hasQueue, queued, valves }: ValvesReading,
): readonly Valve[] | undefined {
  const open = valves.filter((one) => one.open);
  const waiting = picked.filter((one) => !holds(queued, one) && !holds(open, one));
  if (!hasQueue || !(holds(queued, valve) || holds(picked, valve))) return undefined;
  return [...queued, ...waiting].filter((one) => !isSameValve(one, valve));
}

/** Nobody might be there to end such a run. */
function isEndless({ milliseconds, quantity }: RunSettings): boolean {
  return !(Number(milliseconds) > 0 || Number(quantity) > 0);
}

/** The recipe that the machine shall mix anew: only the first four liquors count. */
export function recipeToReset(state: ManualState): readonly string[] | undefined {
  const recipe = readEntries(state, ['ec', 'a', 'b', 'c', 'd']);
  return recipe && [recipe.ec, recipe.a, recipe.b, recipe.c, recipe.d];
}

/** Entries that travel scaled, as whole numbers */
const SCALES: Partial<Record<Entry, number>> = { seconds: 1000, ec: 1000, ph: 10 };

const NEVER_BELOW_0: readonly Entry[] = ['seconds', 'valvesPerTurn'];

function readEntries<E extends Entry>(
  state: ManualState,
  entries: readonly E[],
): Record<E, string> | undefined {
  const read = entries.map((entry) => {
    const typed = numberOf(state, entry);
    const value = NEVER_BELOW_0.includes(entry) && Number(typed) < 0 ? undefined : typed;
    const scale = SCALES[entry];
    const text =
      scale && value !== undefined ? String(Math.round(value * scale)) : toScaled(value, 1);
    return [entry, text] as const;
  });
  if (read.some(([, text]) => text === undefined || !isSendable(text))) return undefined;
  return Object.fromEntries(read) as Record<E, string>;
}
