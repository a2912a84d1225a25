import { isSendable, parseNumber } from '@core/numbers';
import { MACHINE_COMMAND } from '@core/services/machine-files';
import {
  Board,
  DOSE_PER_LITRE,
  Doses,
  LIQUORS,
  Liquor,
  RecyclerCommand,
  RecyclerState,
} from './recycler-command';

/** The outputs that can be tested, each with its place on one of the two boards */
export const OUTPUTS = [
  { output: 'waterpurification', board: 'recycler', place: 0 },
  { output: 'backwaterpump', board: 'recycler', place: 1 },
  { output: 'backwatervalve', board: 'recycler', place: 2 },
  { output: 'waterpurificationpump', board: 'recycler', place: 3 },
  { output: 'circulationvalve', board: 'recycler', place: 4 },
  { output: 'boilervalve', board: 'recycler', place: 5 },
  { output: 'siren', board: 'recycler', place: 6 },
  { output: 'inletvalve', board: 'machine', place: 0 },
  { output: 'circulationpump', board: 'machine', place: 1 },
  { output: 'drainvalve', board: 'machine', place: 6 },
  { output: 'outletvalve', board: 'machine', place: 7 },
] as const satisfies readonly { output: string; board: Board; place: number }[];

export type TestOutput = (typeof OUTPUTS)[number]['output'];

export type Tank = '0' | '1';

export interface OutputTest {
  readonly isRunning: boolean;
  readonly boards: Readonly<Record<Board, string>>;
  readonly on: ReadonlySet<TestOutput>;
  /** The tank whose switch is on */
  readonly tankOn?: Tank;
  /** The tank chosen last; the machine keeps it when the tank's switch is off again. */
  readonly tank?: string;
  readonly showsEcPh: boolean;
  readonly addsDoses: boolean;
  readonly feeds: boolean;
  /** Litres as typed */
  readonly doses: Doses;
  /** The doses as the machine last reported them, in litres */
  readonly reported: Doses;
  readonly feed: Readonly<Record<'seconds' | 'ec' | 'ph', string>>;
}

const NO_OUTPUTS = '0'.repeat(16);
const eachLiquor = (value: (liquor: Liquor) => string) =>
  Object.fromEntries(LIQUORS.map((liquor) => [liquor, value(liquor)])) as Doses;
const NO_DOSES = eachLiquor(() => '');

export const IDLE_TEST: OutputTest = {
  isRunning: false,
  boards: { recycler: NO_OUTPUTS, machine: NO_OUTPUTS },
  on: new Set(),
  showsEcPh: false,
  addsDoses: false,
  feeds: false,
  doses: NO_DOSES,
  reported: NO_DOSES,
  feed: { seconds: '200', ec: '5.5', ph: '2.2' },
};

/** The recycler's mode while outputs are tested */
const TESTING = '10';

export const isTesting = ({ mode }: RecyclerState) => mode === TESTING;

/** Takes over the outputs and doses that the machine reports, except for doses that the user has changed. */
export function asReported(before: OutputTest, state: RecyclerState): OutputTest {
  const { test } = state;
  if (!test) return { ...before, isRunning: false };
  const { tank } = test;
  const isRunning = isTesting(state);
  const reported = dosesOf(test);
  const doses = eachLiquor((liquor) =>
    before.doses[liquor] === before.reported[liquor] ? reported[liquor] : before.doses[liquor],
  );
  const isKnownTank = isRunning && (tank === '0' || tank === '1');
  return {
    ...before,
    isRunning,
    ...reportedOutputs(test),
    doses,
    reported,
    tank,
    // The machine reports a tank even while the tank's switch is off, so only another tank turns a switch.
    tankOn: tank === before.tank ? before.tankOn : isKnownTank ? tank : undefined,
  };
}

/** Returns the test that the machine has accepted, with the doses from the machine's answer as the reported ones. */
export function asAccepted(test: OutputTest, answer: RecyclerState): OutputTest {
  return answer.test ? { ...test, reported: dosesOf(answer.test) } : test;
}

const dosesOf = ({ doses }: NonNullable<RecyclerState['test']>): Doses =>
  eachLiquor((liquor) => inLitres(doses[liquor]));

/** The outputs that machines of the second layout report in the first places of the recycler's board. */
const SECOND_LAYOUT = ['circulationpump', 'drainvalve', 'outletvalve', 'siren'] as const;

function reportedOutputs({
  layout,
  ...reported
}: NonNullable<RecyclerState['test']>): Pick<OutputTest, 'boards' | 'on'> {
  const boards = {
    recycler: reported.boards.recycler.padEnd(16, '0'),
    machine: reported.boards.machine.padEnd(16, '0'),
  };
  const seen = OUTPUTS.filter(({ board, place }) => boards[board][place] === '1');
  const on = seen.map(({ output }) => output);
  if (layout === '0') return { boards, on: new Set(on) };
  const second = layout === '1' ? SECOND_LAYOUT.filter((_, i) => boards.recycler[i] === '1') : [];
  return {
    // These outputs belong on the machine's board, on which the siren has no place.
    boards: second
      .filter((output) => output !== 'siren')
      .reduce((all, output) => withOutput(all, output, true), boards),
    on: new Set([...on.filter((output) => output === 'inletvalve'), ...second]),
  };
}

function withOutput(boards: OutputTest['boards'], output: TestOutput, isOn: boolean) {
  const { board, place } = OUTPUTS.find((one) => one.output === output)!;
  return { ...boards, [board]: withPlace(boards[board], place, isOn) };
}

function withPlace(board: string, place: number, isOn: boolean): string {
  return board.slice(0, place) + (isOn ? '1' : '0') + board.slice(place + 1);
}

export function switchOutput(test: OutputTest, output: TestOutput, isOn: boolean): OutputTest {
  const on = new Set(test.on);
  if (isOn) on.add(output);
  else on.delete(output);
  return { ...test, on, boards: withOutput(test.boards, output, isOn) };
}

/** Places of the two tanks on the recycler's board */
const TANK_PLACES = [8, 9];

/** One tank at a time: switching one on switches the other off. */
export function switchTank(test: OutputTest, tank: Tank, isOn: boolean): OutputTest {
  const recycler = TANK_PLACES.reduce(
    (board, place, i) => withPlace(board, place, i === Number(tank)),
    test.boards.recycler,
  );
  return { ...test, tank, tankOn: isOn ? tank : undefined, boards: { ...test.boards, recycler } };
}

/** Returns the command for this test; undefined when a value is no number or does not fit its field. */
export function testCommand(test: OutputTest, nextBatch = false): RecyclerCommand | undefined {
  const { showsEcPh, tank, feed, feeds } = test;
  const doses = LIQUORS.map((liquor) => [liquor, inDoses(test.doses[liquor])] as const);
  const isDosing = nextBatch || test.addsDoses || feeds;
  if (isDosing && doses.some(([, dose]) => dose === undefined)) return undefined;
  if (!nextBatch && !Object.values(feed).every(isSendable)) return undefined;
  return {
    command: MACHINE_COMMAND.startDebug,
    // The machine's own board has eight outputs.
    boards: { ...test.boards, machine: test.boards.machine.slice(0, 8).padEnd(16, '0') },
    waterBoard: nextBatch ? '1' : '',
    showsEcPh,
    doses: isDosing ? (Object.fromEntries(doses) as Doses) : undefined,
    nextBatch,
    tank,
    feed: nextBatch ? undefined : { isOn: feeds, ...feed },
  };
}

function inDoses(typed: string): string | undefined {
  const value = parseNumber(typed.trim() || '0');
  const dose = value === undefined ? '' : String(Math.round(value * DOSE_PER_LITRE));
  return dose !== '' && isSendable(dose) ? dose : undefined;
}

/** Three decimals are short to read and still tell all doses apart. */
const inLitres = (dose: string) => String(Number(litres(dose).toFixed(3)));

export function litres(dose: string): number {
  return (parseNumber(dose) ?? 0) / DOSE_PER_LITRE;
}
