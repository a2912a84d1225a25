/*
 * Checks how events fold into the state of manual operation, and how that state becomes the
 * valves, settings and refusals of a command. Most tests replay a short list of events through
 * reduce and then look at the state, or at what the command functions make of it. Order matters in
 * these lists: typing holds the machine's answers back for three ticks, so the same reading has
 * another effect while they are held than afterwards. The last two tests bring in a whole machine
 * reading as well.
 */
import { describe, expect, test } from 'vitest';
import {
  closingCommand,
  recipeRefusal,
  runCommand,
  runSettings,
  startRefusal,
  valvesToOpen,
} from './manual-command';
import {
  Entry,
  INITIAL_STATE,
  ManualEvent,
  MachineReading,
  ManualState,
  Valve,
  ValveState,
  onto,
  reduce,
  shownQueue,
} from './manual-state';

const main: Valve = { board: '1', index: '3', name: '*总阀' };
const east: Valve = { board: '1', index: '4', name: '东1' };
const west: Valve = { board: '2', index: '5', name: '西1' };
const closed = (valve: Valve): ValveState => ({ ...valve, open: false });

const after = (events: readonly ManualEvent[], start = INITIAL_STATE): ManualState =>
  events.reduce(reduce, start);

const typed = (entry: Entry, text: string): ManualEvent => ({ type: 'typed', entry, text });
const picked = (valve: Valve): ManualEvent => ({ type: 'valve picked', valve });
const tick: ManualEvent = { type: 'tick' };

const run = { state: '1', milliseconds: '600000', quantity: '0', valvesPerTurn: '1' };
const runRead: ManualEvent = { type: 'run read', run };
const valvesRead = (queued: readonly Valve[], hasQueue = true): ManualEvent => ({
  type: 'valves read',
  valves: { hasQueue, queued, valves: [main, east, west].map(closed) },
});
/**
 * Items run from 0 to 30, the highest that the recipe reader looks up. An empty recipe value
 * counts as not told, not as zero.
 */
const statusWith = (items: Record<number, string>): ManualEvent => ({
  type: 'recipe read',
  status: Array.from({ length: 31 }, (_, i) => items[i] ?? ''),
});
const names = (valves: readonly Valve[]) => valves.map(({ name }) => name);

test('what is typed stays for three refreshes; the fourth brings the run of the machine', () => {
  // Typing sets held to 3. The first reading still makes the run known and running but leaves the
  // entries alone; two ticks bring held down to 1, and the second reading is passed over.
  const edited = after([typed('seconds', '90'), runRead, tick, tick, runRead]);
  expect(edited).toMatchObject({ running: true, held: 1, entries: { seconds: '90' } });
  expect(after([tick, runRead], edited)).toMatchObject({
    running: true,
    entries: { seconds: '600', valvesPerTurn: '1' },
  });
});

test('an idle machine changes nothing of the run that is being prepared', () => {
  const idle = { ...run, state: '0' };
  const state = after([{ type: 'run read', run: idle }], after([typed('seconds', '90')]));
  // With held at 0 the reading is taken in full, yet state 0 keeps the entries untouched: the 90
  // seconds survive although the machine reports 600000 ms.
  expect(after([tick, tick, tick, { type: 'run read', run: idle }], state)).toMatchObject({
    running: false,
    entries: { seconds: '90' },
  });
});

test('the quantity of the last run limits no other one', () => {
  const last = { state: '0', milliseconds: '0', quantity: '120', valvesPerTurn: '0' };
  const state = after([typed('seconds', '600'), tick, tick, tick, { type: 'run read', run: last }]);
  // The idle reading sets the limit to time and the quantity to 0, so 120 never reaches the
  // settings.
  expect(runSettings(state, 'fertilizer')).toMatchObject({ milliseconds: '600000', quantity: '0' });
  // The same numbers in a run under way: no time, but a quantity above 0, makes quantity the
  // limit.
  const running = after([{ type: 'run read', run: { ...last, state: '1' } }]);
  expect(runSettings(running, 'fertilizer')).toMatchObject({ milliseconds: '0', quantity: '120' });
});

test('the recipe of a machine that mixes is taken over, that of an idle one is not', () => {
  // Item 15 wins over 14, so a is 2 and not 9. The text 0 in item 16 is a value and is kept, while
  // the empty item 26 leaves d as it was.
  const recipe = { 12: '2010', 13: '65', 14: '9', 15: '2', 16: '0', 26: '', 29: '2', 30: '3' };
  expect(after([statusWith({ ...recipe, 11: '1' })])).toMatchObject({
    activity: 'fertilizer',
    phWay: 'not_adjust',
    motherGroup: '3',
    entries: { ec: '2.01', ph: '6.5', a: '2', b: '0', d: '0', water: '100' },
  });
  // In dilution item 12 is the share of water, taken unscaled; when adjusting it is the EC, 2010 /
  // 1000 = 2.01.
  expect(after([statusWith({ ...recipe, 11: '3' })])).toMatchObject({
    mode: 'dilution',
    entries: { ec: '1.5', water: '2010' },
  });
  expect(after([statusWith({ ...recipe, 11: '2' })])).toMatchObject({
    activity: 'drainage',
    entries: { ec: '1.5', a: '1' },
  });
});

test('picked valves wait behind the queue of the machine until they are sent', () => {
  // The second pick of main is dropped. West is both picked and queued, so it is shown once, at
  // its place in the machine's queue.
  const state = after([picked(main), picked(west), picked(main), valvesRead([east, west])]);
  expect(names(shownQueue(state))).toEqual(['东1', '西1', '*总阀']);
  const valves = valvesToOpen(state);
  expect(valves.every((valve) => valve.open)).toBe(true);
  const sent = after(
    [{ type: 'command accepted', activity: 'valves', valves, isStart: true }],
    state,
  );
  expect(sent).toMatchObject({ running: true, picked: [] });
  expect(names(shownQueue(sent))).toEqual(['东1', '西1']);
});

test('draining leaves what is picked to be sent later', () => {
  const state = after([picked(east), valvesRead([])]);
  // The valves go along as closed, and only a valve sent open counts as sent.
  const drained = after(
    [{ type: 'command accepted', activity: 'drainage', valves: state.valves }],
    state,
  );
  expect(drained).toMatchObject({ activity: 'drainage', picked: [east] });
});

test('a machine without a queue is told the state of every valve', () => {
  const state = after([picked(east), valvesRead([], false)]);
  expect(valvesToOpen(state).map((valve) => valve.open)).toEqual([false, true, false]);
});

describe('a run in turns does not start', () => {
  const turns = [typed('valvesPerTurn', '1'), typed('seconds', '60')];
  // Row by row one more condition is met: a time, a queue, a pick, then the main valve. The last
  // row names no valves per turn, so none of this applies.
  test.each<[string | undefined, ManualEvent[]]>([
    ['轮灌必须有时间限制', [typed('valvesPerTurn', '1')]],
    ['您后台不支持排队，请联系Zelvorn科技更新后台', turns],
    ['排队模式不允许无开关启动，请选择要开启的开关', [...turns, valvesRead([])]],
    ['排队模式启动必须把公共开关选择完毕', [...turns, valvesRead([]), picked(east)]],
    [undefined, [...turns, valvesRead([]), picked(east), picked(main)]],
    [undefined, [typed('valvesPerTurn', '')]],
  ])('%s', (refusal, events) => {
    expect(startRefusal(after(events))).toBe(refusal);
  });
});

test.each<[string | undefined, ManualEvent[]]>([
  [undefined, []],
  ['目标EC不能小于0', [typed('ec', '-1')]],
  ['纯水占比必须大于0', [{ type: 'mode chosen', mode: 'dilution' }, typed('water', '')]],
  ['F肥占比不能小于0', [typed('f', '-0.1')]],
])('a recipe is refused: %s', (refusal, events) => {
  expect(recipeRefusal(after(events))).toBe(refusal);
});

test('values are scaled to whole numbers; what is no number or too long is not sent', () => {
  const state = after([typed('ec', '2.01'), typed('ph', '6.5'), typed('seconds', '1.1')]);
  // 2.01 * 1000 is 2009.9999999999998 in floating point, so cutting off instead of rounding would
  // send 2009.
  expect(runSettings(state, 'fertilizer')).toMatchObject({
    mode: '1',
    milliseconds: '1100',
    ec: '2010',
    ph: '65',
    phWay: '0',
  });
  // A negative pH goes out empty while the other settings stand; an unusable time leaves no
  // settings at all.
  expect(runSettings(after([typed('ph', '-1')]), 'fertilizer')?.ph).toBe('');
  for (const text of ['1000000', 'x', '-1']) {
    expect(runSettings(after([typed('seconds', text)]), 'valves')).toBeUndefined();
  }
});

/** A machine that mixes, as a colleague has set it */
const mixing: MachineReading = {
  run,
  valves: { hasQueue: true, queued: [west], valves: [{ ...east, open: true }, closed(west)] },
  status: Array.from({ length: 31 }, (_, i) => ({ 11: '1', 12: '2010', 15: '3' })[i] ?? ''),
};

test('a change of a run carries what was changed here, and else what the machine has now', () => {
  const shown = after([runRead, picked(main), picked(east), typed('seconds', '90')]);
  // Only the typed seconds are an edit. The machine's reading first sets them to 600, then the
  // edit is replayed and makes them 90 again. East is open in the reading and so drops out of the
  // picks; main goes behind the queued west.
  const command = runCommand(onto(mixing, shown), 'append');
  expect(command).toMatchObject({
    activity: 'fertilizer',
    settings: { mode: '1', milliseconds: '90000', valvesPerTurn: '1', ec: '2010', a: '3' },
    valves: [west, main],
  });
});

test('closing a valve tells a run its own settings, and is no command without a run', () => {
  const both = { ...run, quantity: '120' };
  expect(closingCommand(east, { ...mixing, run: both })).toMatchObject({
    valves: [closed(east)],
    settings: {
      mode: '1',
      milliseconds: '600000',
      quantity: '120',
      valvesPerTurn: '1',
      ec: '2010',
    },
  });
  // West waits in the queue but is not open, so there is nothing to close. Below, east is open but
  // the run has state 0.
  expect(closingCommand(west, mixing)).toBe('changedElsewhere');
  const idle = { ...mixing, run: { ...run, state: '0' } };
  expect(closingCommand(east, idle)).toBe('changedElsewhere');
});
