import { fromScaled, parseNumber } from '@core/numbers';

export interface Valve {
  readonly board: string;
  readonly index: string;
  /** undefined when the machine has none for it */
  readonly name?: string;
}

export interface ValveState extends Valve {
  readonly open: boolean;
}

/** Mixes towards an EC, or by fixed shares of water and liquors. */
export type RecipeMode = 'adjust' | 'dilution';

/** Besides opening valves a run may fertilize or drain, never both. */
export type Activity = 'valves' | 'fertilizer' | 'drainage';

type PhWay = 'sour' | 'alkali' | 'not_adjust';

/** What the operator types, as typed. */
const INITIAL_ENTRIES = {
  seconds: '0',
  valvesPerTurn: '0',
  water: '100',
  acid: '0',
  ec: '1.5',
  ph: '-1',
  a: '1',
  b: '0',
  c: '0',
  d: '0',
  e: '0',
  f: '0',
};

export type Entry = keyof typeof INITIAL_ENTRIES;
type Entries = Readonly<Record<Entry, string>>;

export interface ManualState {
  /** Nothing is started before the machine has told how it stands. */
  readonly isRunKnown: boolean;
  readonly areValvesKnown: boolean;
  readonly running: boolean;
  readonly limit: 'time' | 'quantity';
  /** The machine's own; it cannot be typed. */
  readonly quantity: string;
  readonly entries: Entries;
  readonly mode: RecipeMode;
  readonly activity: Activity;
  readonly phWay: PhWay;
  readonly motherGroup: string;
  /** The machine can open valves in turns. */
  readonly hasQueue: boolean;
  readonly valves: readonly ValveState[];
  /** Valves that wait in the machine for their turn */
  readonly queued: readonly Valve[];
  /** Valves that the operator has picked and not sent yet */
  readonly picked: readonly Valve[];
  /** What the operator has changed since the machine's answers were last taken over, and not sent yet */
  readonly edits: readonly Edit[];
  /** Refreshes still to leave out */
  readonly held: number;
}

export const INITIAL_STATE: ManualState = {
  isRunKnown: false,
  areValvesKnown: false,
  running: false,
  limit: 'time',
  quantity: '0',
  entries: INITIAL_ENTRIES,
  mode: 'adjust',
  activity: 'valves',
  phWay: 'sour',
  motherGroup: '0',
  hasQueue: false,
  valves: [],
  queued: [],
  picked: [],
  edits: [],
  held: 0,
};

/** After a change the machine's answers wait: they would overwrite what is being typed or has just been sent. */
const HELD_REFRESHES = 3;

export interface RunReading {
  readonly state: string;
  readonly milliseconds: string;
  readonly quantity: string;
  readonly valvesPerTurn: string;
}

export interface ValvesReading {
  readonly hasQueue: boolean;
  readonly valves: readonly ValveState[];
  readonly queued: readonly Valve[];
}

/** All that a command has to know */
export interface MachineReading {
  readonly run: RunReading;
  readonly valves: ValvesReading;
  readonly status: readonly string[];
}

export type Edit =
  | { type: 'typed'; entry: Entry; text: string }
  | { type: 'limited by time' }
  | { type: 'mode chosen'; mode: RecipeMode };

export type ManualEvent =
  | Edit
  | { type: 'tick' }
  | { type: 'valve picked'; valve: Valve }
  | { type: 'valve unpicked'; valve: Valve }
  | { type: 'command under way' }
  | { type: 'run read'; run: RunReading }
  | { type: 'run not read' }
  | { type: 'valves read'; valves: ValvesReading }
  | { type: 'recipe read'; status: readonly string[] }
  | {
      type: 'command accepted';
      activity: Activity;
      valves: readonly ValveState[];
      isStart?: boolean;
      edits?: readonly Edit[];
    }
  | { type: 'command failed' }
  | { type: 'stopped'; picked: readonly Valve[] };

export const isSameValve = (a: Valve, b: Valve) => a.board === b.board && a.index === b.index;
export const holds = (valves: readonly Valve[], valve: Valve) =>
  valves.some((one) => isSameValve(one, valve));

/** The queue as the operator sees it: the machine's, then what is still to be sent. */
export function shownQueue({ queued, picked }: ManualState): readonly Valve[] {
  return [...queued, ...picked.filter((valve) => !holds(queued, valve))];
}

export function reduce(state: ManualState, event: ManualEvent): ManualState {
  switch (event.type) {
    case 'tick':
      return { ...state, held: Math.max(0, state.held - 1) };
    case 'typed':
      return edited({ ...state, entries: { ...state.entries, [event.entry]: event.text } }, event);
    case 'limited by time':
      return edited({ ...state, limit: 'time' }, event);
    case 'mode chosen':
      return edited({ ...state, mode: event.mode }, event);
    case 'command under way':
      return hold(state);
    case 'valve picked':
      if (holds(shownQueue(state), event.valve)) return state;
      return { ...state, picked: [...state.picked, event.valve] };
    case 'valve unpicked':
      return { ...state, picked: without(state.picked, [event.valve]) };
    case 'run read':
      if (state.held === 0) return withRun(state, event.run);
      if (state.isRunKnown) return state;
      return { ...state, isRunKnown: true, running: event.run.state === '1' };
    case 'run not read':
      return { ...state, isRunKnown: false };
    case 'valves read':
      return {
        ...state,
        ...event.valves,
        valves: event.valves.valves.length > 0 ? event.valves.valves : state.valves,
        picked: without(
          state.picked,
          event.valves.valves.filter(({ open }) => open),
        ),
        areValvesKnown: true,
      };
    case 'recipe read':
      if (state.held > 0 || !isStatus(event.status)) return state;
      return withRecipe(state, event.status);
    case 'command accepted':
      return withCommand(state, event);
    case 'command failed':
      // Nobody knows how far it came: the next answer tells.
      return { ...state, held: 0, isRunKnown: false };
    case 'stopped':
      return {
        ...state,
        isRunKnown: true,
        running: false,
        // What was picked after the stop is meant for the next run.
        picked: without(state.picked, event.picked),
        held: 0,
      };
  }
}

export function isRefreshDue({ held, isRunKnown, areValvesKnown }: ManualState): boolean {
  return held === 0 || !isRunKnown || !areValvesKnown;
}

/** Valves that a run under way does not know of */
export function hasUnsent({ running, picked, queued }: ManualState): boolean {
  return running && picked.some((valve) => !holds(queued, valve));
}

/** The machine as it is now, with what the operator has changed on the screen: that is what a command means. */
export function onto({ run, valves, status }: MachineReading, shown: ManualState): ManualState {
  const read: ManualEvent[] = [
    { type: 'run read', run },
    { type: 'valves read', valves },
    { type: 'recipe read', status },
    ...shown.edits,
  ];
  return read.reduce(reduce, { ...shown, held: 0 });
}

const without = (valves: readonly Valve[], others: readonly Valve[]) =>
  valves.filter((valve) => !holds(others, valve));

const hold = (state: ManualState): ManualState => ({ ...state, held: HELD_REFRESHES });

const edited = (state: ManualState, edit: Edit): ManualState =>
  hold({ ...state, edits: [...state.edits, edit] });

function withRun(state: ManualState, run: RunReading): ManualState {
  const running = run.state === '1' || (state.running && run.state !== '0');
  const next = { ...state, isRunKnown: true, running, edits: [] };
  // What an idle machine did last says nothing about the run that is being prepared: that has a time.
  if (!running) return { ...next, limit: 'time', quantity: '0' };
  const { entries } = state;
  return {
    ...next,
    limit: limitOf(run) ?? state.limit,
    quantity: run.quantity,
    entries: {
      ...entries,
      seconds: fromScaled(run.milliseconds, 1000),
      valvesPerTurn: run.valvesPerTurn || '0',
    },
  };
}

function limitOf(run: RunReading): ManualState['limit'] | undefined {
  if (Number(run.milliseconds) > 0) return 'time';
  return Number(run.quantity) > 0 ? 'quantity' : undefined;
}

const LEAST_ITEMS = 12;

export const isStatus = (items: readonly string[]) => items.length >= LEAST_ITEMS;

const ACTIVITIES: Partial<Record<string, Partial<ManualState>>> = {
  '1': { activity: 'fertilizer', mode: 'adjust' },
  '2': { activity: 'drainage' },
  '3': { activity: 'fertilizer', mode: 'dilution' },
};

export const PH_WAYS: readonly PhWay[] = ['sour', 'alkali', 'not_adjust'];

/** Takes the machine's recipe over while it fertilizes. The items stand as the status message has them. */
function withRecipe(state: ManualState, status: readonly string[]): ManualState {
  const next = {
    ...state,
    activity: 'valves' as const,
    ...ACTIVITIES[status[11] ?? ''],
    phWay: PH_WAYS[Number(status[29] || NaN)] ?? state.phWay,
    motherGroup: status[30] || state.motherGroup,
  };
  if (next.activity !== 'fertilizer') return next;
  const target = status[12] ?? '';
  const ph = parseNumber(status[13]);
  const read: Partial<Record<Entry, string | undefined>> = {
    ...(next.mode === 'adjust' ? { ec: fromScaled(target, 1000) } : { water: target }),
    ph: ph !== undefined && ph >= 0 ? fromScaled(ph, 10) : undefined,
    a: status[15] || status[14],
    b: status[16],
    c: status[17],
    acid: status[18],
    d: status[26],
    e: status[27],
    f: status[28],
  };
  const known = Object.entries(read).filter(([, text]) => !!text);
  return { ...next, entries: { ...state.entries, ...Object.fromEntries(known) } };
}

function withCommand(
  state: ManualState,
  { activity, valves, isStart, edits = [] }: Extract<ManualEvent, { type: 'command accepted' }>,
): ManualState {
  // Draining tells the machine of picked valves, too, as closed: they still wait to be sent.
  const isSent = (valve: Valve) => valves.some((sent) => sent.open && isSameValve(sent, valve));
  return {
    ...state,
    activity,
    edits: state.edits.filter((edit) => !edits.includes(edit)),
    running: state.running || !!isStart || activity !== 'valves',
    picked: state.picked.filter((valve) => !isSent(valve)),
    valves: state.valves.map((valve) =>
      valves.some((sent) => isSameValve(sent, valve) && !sent.open)
        ? { ...valve, open: false }
        : valve,
    ),
  };
}
